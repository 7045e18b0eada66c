create policy "both sides read handshakes" on brovik_business_handshakes
  for select using ((select caller_uid()) in (business_uid, client_uid));
create policy "either side begins" on brovik_business_handshakes
  for insert with check ((select caller_uid()) in (business_uid, client_uid));
create policy "both sides answer" on brovik_business_handshakes
  for update using ((select caller_uid()) in (business_uid, client_uid));
create policy "clients delete cards" on brovik_business_handshakes
  for delete using (client_uid = (select caller_uid()));

grant insert (
  id, tailor_uid, business_uid, client_uid, client_name, client_phone, client_avatar,
  conversation_id, business_id, business_name, business_phone, business_logo_uri,
  business_address, shop_id, card_id, message_id, type, source, status, metadata, updated_at
), update (
  client_name, client_phone, client_avatar, conversation_id, business_id, business_name,
  business_phone, business_logo_uri, business_address, shop_id, card_id, message_id, type, source,
  status, metadata, updated_at
) on brovik_business_handshakes to anon;

alter publication supabase_realtime add table brovik_business_handshakes;

-- Whether the business has sent the client its card.
create function has_card_of(client text, business text) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (
    select from brovik_business_handshakes
    where client_uid = client and business_uid = business
      and status in ('delivered', 'pending_client_acceptance', 'accepted')
  )
$$;

create function are_connected(client text, business text) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (
    select from brovik_business_handshakes
    where client_uid = client and business_uid = business and status = 'accepted'
  )
$$;

-- Names and pictures are those of the accounts, as strangers get to read them, and so is where a business is.
create function with_own_names(handshake brovik_business_handshakes) returns brovik_business_handshakes
language plpgsql stable security definer set search_path = public as $$
declare
  client ov_users;
  business brovik_business_profiles;
begin
  select * into client from ov_users where id = as_uuid(handshake.client_uid);
  select * into business from brovik_business_profiles where owner_uid = handshake.business_uid;
  handshake.client_name := coalesce(nullif(client.display_name, ''), handshake.client_name);
  handshake.client_avatar := coalesce(client.photo_url, handshake.client_avatar);
  handshake.business_name := coalesce(business.business_name, handshake.business_name);
  handshake.business_logo_uri := coalesce(business.business_logo_uri, handshake.business_logo_uri);
  handshake.business_phone := coalesce(business.business_phone, handshake.business_phone);
  handshake.business_address := coalesce(business.business_address, handshake.business_address);
  return handshake;
end
$$;

create function other_side(handshake brovik_business_handshakes) returns text
language sql stable as $$
  select case caller_uid()
    when handshake.business_uid then handshake.client_uid else handshake.business_uid
  end
$$;

create function new_handshake(written brovik_business_handshakes) returns brovik_business_handshakes
language plpgsql as $$
begin
  written.business_uid := coalesce(written.business_uid, written.tailor_uid);
  written.tailor_uid := written.business_uid;
  perform require_right_id(written.id, 'BHI-', concat_ws(
    '-', 'BHI', coalesce(shop_id_of(written.business_uid), written.business_uid), written.client_uid
  ));
  perform require_reach(other_side(written));
  if caller_uid() = written.business_uid then
    if written.status <> 'delivered' then
      raise exception 'A business begins by sending its card.';
    end if;
    if written.client_uid is null or not may_bill(written.business_uid, written.client_uid) then
      raise exception 'You can send your card to contacts and to clients only.';
    end if;
  elsif written.status = 'accepted' then
    if not has_card_of(written.client_uid, written.business_uid) then
      raise exception 'This business has not sent you its card.';
    end if;
  else
    if not exists (select from brovik_business_profiles where owner_uid = written.business_uid) then
      raise exception 'This business is not on Orvanta any more.';
    end if;
    written.status := 'pending_business_acceptance';
  end if;
  return with_own_names(written);
end
$$;

-- The app names every column each time, with null for what it doesn't know.
create function answered_handshake(
  stored brovik_business_handshakes, written brovik_business_handshakes
) returns brovik_business_handshakes
language plpgsql as $$
declare
  is_asked boolean := stored.status in ('pending', 'pending_business_acceptance');
  next_status text := case written.status
    when 'pending' then 'pending_business_acceptance' else written.status
  end;
  is_legal boolean := next_status = stored.status or case
    when caller_uid() = stored.business_uid then is_asked and next_status in ('accepted', 'declined')
    -- A client may ask again after a refusal. Asking again after a consent changes nothing.
    when next_status = 'pending_business_acceptance' then true
    else not is_asked and stored.status <> 'declined' and next_status in ('accepted', 'declined')
  end;
begin
  if not is_legal then
    raise exception 'This handshake has been answered already.' using errcode = 'PT409';
  end if;
  if next_status = 'pending_business_acceptance' and stored.status = 'accepted' then
    next_status := 'accepted';
  end if;
  if next_status not in (stored.status, 'declined') then
    perform require_reach(other_side(stored));
  end if;
  written := jsonb_populate_record(stored, jsonb_strip_nulls(to_jsonb(written)));
  written.metadata := stored.metadata || coalesce(written.metadata, '{}');
  written.status := next_status;
  if caller_uid() = stored.business_uid then
    written.client_phone := stored.client_phone;
  end if;
  return with_own_names(written);
end
$$;

create function guard_handshake() returns trigger
language plpgsql as $$
begin
  if tg_op = 'UPDATE' then
    return answered_handshake(old, new);
  end if;
  if is_stored(tg_table_name, new.id) then
    return new;
  end if;
  return new_handshake(new);
end
$$;

create trigger guard_handshake before insert or update on brovik_business_handshakes
  for each row when (is_written_by_phone()) execute function guard_handshake();

-- Together with the consent, so that no lost answer comes between: the client is in the business's book, and
-- follows it.
create function connect_client() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  entry brovik_contacts;
  shop text := coalesce(
    (select stable_shop_id from brovik_business_profiles where owner_uid = new.business_uid),
    new.shop_id, new.business_uid
  );
begin
  if tg_op = 'UPDATE' and old.status = 'accepted' then
    return null;
  end if;
  entry.tailor_uid := new.business_uid;
  entry.name := new.client_name;
  entry.phone := new.client_phone;
  entry.photo := new.client_avatar;
  entry.source_card_id := new.card_id;
  entry.shop_id := shop;
  entry.source := case when new.card_id is null then 'find_tailor_client_initiated_handshake' end;
  perform enter_client(entry, new.client_uid);
  insert into brovik_following_businesses (
    id, follow_id, client_uid, follower_uid, business_uid, tailor_uid, owner_uid, shop_id,
    stable_shop_id, tailor_id, business_id, business_name, business_phone, business_address,
    business_logo_uri, source, followed_at_ms, created_at_ms, updated_at_ms
  )
  select
    id, id, new.client_uid, new.client_uid, new.business_uid, new.business_uid, new.business_uid,
    shop, shop, shop, shop, new.business_name, new.business_phone, new.business_address,
    new.business_logo_uri, 'business_card_accepted', at, at, at
  from (
    select
      'follow_' || new.client_uid || '_' || shop as id,
      floor(extract(epoch from now()) * 1000)::bigint as at
  ) made
  where not exists (
    select from brovik_following_businesses
    where client_uid = new.client_uid and business_uid = new.business_uid
  )
  on conflict (id) do nothing;
  return null;
end
$$;

create trigger connect_client after insert or update on brovik_business_handshakes
  for each row when (new.status = 'accepted') execute function connect_client();
