create policy "both sides read" on brovik_following_businesses
  for select using (
    (select caller_uid()) in (client_uid, follower_uid, business_uid, tailor_uid, owner_uid)
  );
create policy "clients follow businesses" on brovik_following_businesses
  for all using (client_uid = (select caller_uid()));
-- Written by the business that accepts a client's handshake.
create policy "businesses add connected clients" on brovik_following_businesses
  for insert with check (
    business_uid = (select caller_uid()) and are_connected(client_uid, business_uid)
  );
create policy "businesses refresh them" on brovik_following_businesses
  for update using (
    business_uid = (select caller_uid()) and are_connected(client_uid, business_uid)
  );

grant insert (
  id, follow_id, client_uid, business_uid, shop_id, stable_shop_id, tailor_id, business_id,
  business_name, business_phone, business_address, business_email, business_category,
  business_country, business_logo_uri, owner_name, status, source, followed_at_ms, created_at_ms,
  updated_at_ms, payload
), update (
  follow_id, shop_id, stable_shop_id, tailor_id, business_id, business_name, business_phone,
  business_address, business_email, business_category, business_country, business_logo_uri,
  owner_name, status, source, followed_at_ms, updated_at_ms, payload
) on brovik_following_businesses to anon;

alter publication supabase_realtime add table brovik_following_businesses;

create function guard_following() returns trigger
language plpgsql as $$
begin
  if not is_stored(tg_table_name, new.id) then
    perform require_right_id(
      new.id, 'follow_', concat_ws('_', 'follow', new.client_uid, shop_id_of(new.business_uid))
    );
  end if;
  new.follow_id := new.id;
  new.follower_uid := new.client_uid;
  new.tailor_uid := new.business_uid;
  new.owner_uid := new.business_uid;
  new.stable_shop_id := new.shop_id;
  new.tailor_id := new.shop_id;
  new.business_id := new.shop_id;
  return new;
end
$$;

create trigger guard_following before insert on brovik_following_businesses
  for each row when (is_written_by_phone()) execute function guard_following();

create trigger values_once before insert or update on brovik_following_businesses
  for each row execute function keep_values_once('payload', 'uid', 'shopName', 'name', 'cardImageUri', 'logoUri', 'tailorName');
