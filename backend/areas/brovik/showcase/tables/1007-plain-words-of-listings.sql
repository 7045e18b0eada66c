-- Buyers find Àdìrẹ by "adire", too.
drop index brovik_market_listings_words;

create or replace function words_of_listing(
  title text, garment text, business text, material text, size_note text
) returns text
language sql immutable parallel safe as $$
  select public.plain_letters(
    coalesce(title, '') || ' ' || coalesce(garment, '') || ' ' || coalesce(business, '') || ' '
      || coalesce(material, '') || ' ' || coalesce(size_note, '')
  )
$$;

create index brovik_market_listings_words on brovik_market_listings using gin (
  words_of_listing(title, garment_type, business_name, material, size_note) gin_trgm_ops
) where status = 'active';
