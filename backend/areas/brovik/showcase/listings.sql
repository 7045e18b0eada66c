create policy "signed-in people see what is on offer" on brovik_market_listings
  for select using (status = 'active' and (select caller_uid()) is not null);
create policy "sellers write their own" on brovik_market_listings
  for all using (seller_uid = (select caller_uid()));

grant insert (
  id, seller_uid, shop_id, business_name, title, garment_type, description, size_note, colour,
  material, global_fabric_id, quantity, media, pricing_mode, status, metadata, updated_at
), update (
  shop_id, business_name, title, garment_type, description, size_note, colour, material,
  global_fabric_id, quantity, media, pricing_mode, status, metadata, updated_at
) on brovik_market_listings to anon;

create policy "sellers see their limits" on brovik_market_limits
  for select using (listing_id in (
    select id from brovik_market_listings where seller_uid = (select caller_uid())
  ));

alter publication supabase_realtime add table brovik_market_listings;

create function limit_names() returns text[]
language sql immutable as $$ select '{minimumAcceptablePrice, autoDeclineBelow}'::text[] $$;

create function set_market_limits(listing text, limits jsonb) returns void
language sql security definer set search_path = public as $$
  insert into brovik_market_limits
  select listing, limits -> 'minimumAcceptablePrice', limits -> 'autoDeclineBelow'
  -- A phone may name a listing of somebody else, and not mind that it isn't stored.
  where not exists (
    select from brovik_market_listings where id = listing and seller_uid <> caller_uid()
  )
  on conflict (listing_id) do update set
    "minimumAcceptablePrice" =
      coalesce(excluded."minimumAcceptablePrice", brovik_market_limits."minimumAcceptablePrice"),
    "autoDeclineBelow" = coalesce(excluded."autoDeclineBelow", brovik_market_limits."autoDeclineBelow")
$$;

create function guard_listing() returns trigger
language plpgsql as $$
declare
  limits jsonb := pick(new.metadata, limit_names());
begin
  if tg_op = 'INSERT' and is_stored(tg_table_name, new.id) then
    return new;
  end if;
  new.business_name := coalesce(
    (select nullif(business_name, '') from brovik_business_profiles where owner_uid = new.seller_uid),
    new.business_name
  );
  -- The newest come first: none from tomorrow.
  new.updated_at := least(new.updated_at, now());
  -- How far a seller would go down stays out of the listing, which buyers read.
  if limits <> '{}' then
    perform set_market_limits(new.id, limits);
    new.metadata := new.metadata - limit_names();
  end if;
  return new;
end
$$;

-- Triggers run by name, so this one comes before the guard.
create trigger changes_of_listing before insert or update on brovik_market_listings
  for each row when (is_written_by_phone()) execute function take_changes('metadata', 'listing');

create trigger guard_listing before insert or update on brovik_market_listings
  for each row when (is_written_by_phone()) execute function guard_listing();

create function rename_seller() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  -- Phones show what changes at the top of the market.
  update brovik_market_listings set business_name = new.business_name
  where seller_uid = new.owner_uid and business_name is distinct from new.business_name;
  return null;
end
$$;

create trigger rename_seller after insert or update on brovik_business_profiles
  for each row when (new.business_name <> '') execute function rename_seller();

-- Below it, the seller doesn't want to hear of offers. Null if there is no such price.
create function lowest_offer_for(listing text) returns numeric
language sql stable security definer set search_path = public as $$
  select nullif(as_number("autoDeclineBelow" #>> '{}'), 0)
  from brovik_market_limits where listing_id = listing
$$;

-- The garment as it was when somebody asked for it.
create function listing_snapshot(listing brovik_market_listings) returns jsonb
language sql stable as $$
  select listing.metadata || jsonb_build_object(
    'id', listing.id,
    'sellerUid', listing.seller_uid,
    'shopId', listing.shop_id,
    'businessName', listing.business_name,
    'title', listing.title,
    'garmentType', listing.garment_type,
    'description', coalesce(listing.description, ''),
    'sizeNote', coalesce(listing.size_note, ''),
    'material', coalesce(listing.material, ''),
    'fabric', coalesce(listing.material, ''),
    'globalFabricId', listing.global_fabric_id,
    'pricingMode', case when lower(listing.pricing_mode) = 'fixed' then 'fixed' else 'bargainable' end,
    'media', listing.media,
    'quantity', listing.quantity,
    'capturedAt', floor(extract(epoch from now()) * 1000)
  )
$$;

-- What is on offer and has each of the words. The comparisons stand here one by one, as PostgreSQL keeps a
-- function for them from the index if what they compare takes long to put together.
create function listings_on_offer(patterns text[]) returns setof brovik_market_listings
language sql stable as $$
  select listing.*
  from brovik_market_listings listing,
    lateral (select words_of_listing(title, garment_type, business_name, material, size_note)) searched (words)
  where status = 'active' and quantity > 0 and (
    cardinality(patterns) = 0
    or words like coalesce(patterns[3], '%') and words like coalesce(patterns[2], '%')
      and words like patterns[1] and (cardinality(patterns) <= 3 or words like all (patterns))
  )
$$;

-- A page of it, the latest change first. Whoever looks at the first of many thousands needn't know how many
-- there are, so a higher count than 1000 only says that there are more. Row rules would keep the search
-- from its index.
create function brovik_list_market(p_search text, p_from int, p_limit int) returns jsonb
language plpgsql stable security definer set search_path = public
set plan_cache_mode = force_custom_plan as $$
declare
  words text[] := patterns_of(plain_letters(p_search));
  page jsonb;
  total int;
begin
  if caller_uid() is null then
    return '{"listings": [], "count": 0}';
  end if;
  select coalesce(jsonb_agg(to_jsonb(listing)), '[]') into page from (
    select * from listings_on_offer(words)
    order by updated_at desc, id
    offset p_from limit least(p_limit, 250)
  ) listing;
  select count(*) into total from (
    select from listings_on_offer(words)
    limit greatest(1000, p_from + p_limit) + 1
  ) counted;
  return jsonb_build_object('listings', page, 'count', total);
end
$$;
