create policy "signed-in people find businesses" on brovik_business_profiles
  for select using ((select caller_uid()) is not null);
create policy "owners write their own" on brovik_business_profiles
  for all using (owner_uid = (select caller_uid()));

grant insert (
  owner_uid, stable_shop_id, business_name, business_categories, garment_specializations,
  business_phone, business_email, business_address, business_country, business_logo_uri,
  is_active, updated_at
), update (
  business_name, business_categories, garment_specializations, business_phone, business_email,
  business_address, business_country, business_logo_uri, is_active, updated_at
) on brovik_business_profiles to anon;

alter publication supabase_realtime add table brovik_business_profiles;

create policy "everybody has their own" on brovik_native_snapshots
  for all using (id = (select caller_uid()));

grant insert (id, "businessProfile", "updatedAt", metadata),
  update ("businessProfile", "updatedAt", metadata)
  on brovik_native_snapshots to anon;

-- The businesses that clients can find. With row policies, the search couldn't use its index.
create function brovik_find_businesses(p_search text) returns setof brovik_business_profiles
language plpgsql stable security definer set search_path = public
set plan_cache_mode = force_custom_plan as $$
declare
  patterns text[] := patterns_of(plain_letters(p_search));
begin
  -- "has_all", written out: with so many columns, its index isn't used otherwise.
  return query
    select profile.* from brovik_business_profiles profile cross join lateral (
      select words_of_tailor(
        stable_shop_id, business_name, business_phone, business_email, business_address,
        business_country, business_categories, garment_specializations
      ) as words
    ) named
    where caller_uid() <> owner_uid and is_active
      and words like coalesce(patterns[3], '%') and words like coalesce(patterns[2], '%')
      and words like coalesce(patterns[1], '%')
      and (cardinality(patterns) <= 3 or words like all (patterns))
    order by business_name
    limit 200;
end
$$;

create function shop_id_of(business text) returns text
language sql stable as $$
  select stable_shop_id from brovik_business_profiles where owner_uid = business
$$;

-- Who has no profile yet is known by their own name.
create function business_name_of(owner text) returns text
language sql stable as $$
  select coalesce(
    (select nullif(business_name, '') from brovik_business_profiles where owner_uid = owner),
    (select nullif(display_name, '') from ov_users where id = as_uuid(owner)),
    'Tailor Business'
  )
$$;

-- What an id looks like, as people take O for 0, and I or L for 1.
create function look_of(shop_id text) returns text
language sql immutable as $$ select translate(shop_id, 'OIL', '011') $$;

-- The shop id is printed on cards, so it is its business's for good, also when the profile was deleted.
create function claim_shop_id(shop_id text, owner text) returns boolean
language sql security definer set search_path = public as $$
  -- Whoever has one keeps it, whatever their phone writes.
  insert into brovik_shop_ids select look_of(shop_id), owner where shop_id_of(owner) is null
  on conflict do nothing;
  select not exists (select from brovik_shop_ids where look = look_of(shop_id) and owner_uid <> owner)
$$;

create function guard_business_profile() returns trigger
language plpgsql as $$
begin
  new.stable_shop_id := upper(trim(new.stable_shop_id));
  if new.stable_shop_id !~ '^[A-Z0-9-]+$' then
    raise exception 'A Shop ID has only letters, digits and hyphens.';
  end if;
  if not claim_shop_id(new.stable_shop_id, new.owner_uid) then
    raise exception 'This shop identifier is already registered. Check your Business Profile.'
      using errcode = 'unique_violation';
  end if;
  return new;
end
$$;

create trigger guard_business_profile before insert on brovik_business_profiles
  for each row when (is_written_by_phone()) execute function guard_business_profile();
