-- For the searches among everybody's names. The functions are single expressions of immutable parts:
-- otherwise PostgreSQL calls them for each row, which takes ten times as long.

-- In lower case, without accents.
create function plain_letters(name text) returns text
language sql immutable parallel safe as $$
  select translate(
    regexp_replace(normalize(lower(name), NFD), '[\u0300-\u036f]', '', 'g'), 'ɓɗƙƴ', 'bdky'
  )
$$;

create index ov_users_words on ov_users using gin (plain_letters(display_name) gin_trgm_ops);
create index ov_users_digits on ov_users using gin (phone_key(phone) gin_trgm_ops);
-- For searches that find nearly everybody, as one letter does.
create index ov_users_by_name on ov_users (display_name, created_at);

-- All that one may search a tailor by.
create function words_of_tailor(
  shop_id text, name text, phone text, email text, address text, country text, categories jsonb,
  garments jsonb
) returns text
language sql immutable parallel safe as $$
  select public.plain_letters(
    shop_id || ' ' || name || ' ' || coalesce(phone, '') || ' ' || coalesce(email, '') || ' '
      || coalesce(address, '') || ' ' || coalesce(country, '') || ' ' || coalesce(categories::text, '')
      || ' ' || coalesce(garments::text, '')
  )
$$;

create index brovik_business_profiles_words on brovik_business_profiles using gin (
  words_of_tailor(
    stable_shop_id, business_name, business_phone, business_email, business_address, business_country,
    business_categories, garment_specializations
  ) gin_trgm_ops
);

-- All that buyers search a garment of the market by.
create function words_of_listing(title text, garment text, business text, material text, size_note text)
returns text
language sql immutable parallel safe as $$
  select lower(
    coalesce(title, '') || ' ' || coalesce(garment, '') || ' ' || coalesce(business, '') || ' '
      || coalesce(material, '') || ' ' || coalesce(size_note, '')
  )
$$;

create index brovik_market_listings_words on brovik_market_listings using gin (
  words_of_listing(title, garment_type, business_name, material, size_note) gin_trgm_ops
) where status = 'active';

-- The same for businesses of the network.
create function words_of_business(
  legal_name text, trading_name text, category text, country text, description text
) returns text
language sql immutable parallel safe as $$
  select lower(
    legal_name || ' ' || trading_name || ' ' || category || ' ' || country || ' ' || description
  )
$$;

create index kelbo_businesses_words on kelbo_businesses using gin (
  words_of_business(legal_name, trading_name, category, country_code, description) gin_trgm_ops
);
create index kelbo_businesses_by_name
  on kelbo_businesses (lower(coalesce(nullif(trading_name, ''), legal_name)), id);
