-- Phones may also write to the table directly. The triggers below apply the same rules.
revoke delete on ov_contact_requests from anon, authenticated;

create policy "both sides see a request" on ov_contact_requests
  for select using ((select session_user_id()) in (from_uid, to_uid));

create policy "people ask for themselves" on ov_contact_requests
  for insert with check (from_uid = (select session_user_id()));

create policy "the receiver answers once" on ov_contact_requests
  for update using (to_uid = (select session_user_id()) and status = 'pending')
  with check (to_uid = (select session_user_id()));

grant insert (firestore_doc_id, from_uid, to_uid, to_phone, note, metadata),
  update (status)
  on ov_contact_requests to anon;

create function contact_request_refusal(sender uuid, receiver uuid) returns text
language sql stable security definer set search_path = public as $$
  select case
    when (newest_relationship(sender, receiver)).state = 'active' then 'already_in_contacts'
    when exists (
      select from ov_contact_requests
      where from_uid = sender and to_uid = receiver and status = 'pending'
    ) then 'request_already_sent'
    when has_blocked(receiver, sender) then 'This person cannot be reached at the moment.'
  end
$$;

-- The refusals below tell how two people are related, so check first that nobody asks in another's
-- name. Policies are checked only after triggers.
create function check_contact_sender() returns trigger
language plpgsql as $$
begin
  perform require_own_id(new.from_uid);
  return new;
end
$$;

create trigger check_contact_sender before insert on ov_contact_requests
  for each row when (current_user = 'anon') execute function check_contact_sender();

-- Copies names and pictures from the accounts.
create function prepare_contact_request() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  sender ov_users;
  receiver ov_users;
  refusal text := contact_request_refusal(new.from_uid, new.to_uid);
begin
  if not is_verified(new.from_uid) then
    raise exception 'Human Verification required before sending contact requests'
      using errcode = '42501';
  end if;
  if refusal is not null then
    raise exception '%', case refusal
      when 'already_in_contacts' then 'You are connected already.'
      when 'request_already_sent' then 'Your request is still waiting for an answer.'
      else refusal
    end using errcode = '23505';
  end if;
  select * into sender from ov_users where id = new.from_uid;
  select * into receiver from ov_users where id = new.to_uid;
  new.from_name := sender.display_name;
  new.from_phone := sender.phone;
  new.from_avatar := coalesce(sender.photo_url, '');
  new.to_name := receiver.display_name;
  -- The number stays as the sender wrote it, or they would learn whether it is right.
  new.to_phone := left(new.to_phone, 40);
  new.to_avatar := coalesce(receiver.photo_url, '');
  new.note := left(trim(new.note), 200);
  return new;
end
$$;

create trigger prepare_contact_request before insert on ov_contact_requests
  for each row execute function prepare_contact_request();

-- Whoever was blocked after they had been asked.
create function refuse_blocked_answer() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  if has_blocked(new.from_uid, new.to_uid) or has_blocked_chat(new.from_uid, new.to_uid) then
    raise exception 'This person cannot be reached at the moment.' using errcode = '42501';
  end if;
  return new;
end
$$;

create trigger refuse_blocked_answer before update on ov_contact_requests
  for each row when (old.status = 'pending' and new.status = 'accepted')
  execute function refuse_blocked_answer();

-- Accepting connects the two, even if a relationship between them had ended.
create function connect_people() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  new_id uuid;
begin
  insert into ov_relationships (low_user_id, high_user_id)
  values (least(new.from_uid, new.to_uid), greatest(new.from_uid, new.to_uid))
  on conflict do nothing
  returning id into new_id;
  if new_id is null then
    return null;
  end if;
  delete from ov_relationship_blocks
  where (user_id, blocked_user_id) in ((new.from_uid, new.to_uid), (new.to_uid, new.from_uid));
  insert into ov_contact_acceptances
    (user_id, accepted_by, relationship_id, request_type, historical_user_id)
  values (new.from_uid, new.to_uid, new_id, new.request_type, new.historical_user_id);
  -- This also accepts a request in the other direction.
  update ov_contact_requests set status = 'accepted', updated_at = now()
  where from_uid = new.to_uid and to_uid = new.from_uid and status = 'pending';
  return null;
end
$$;

create trigger connect_people after update on ov_contact_requests
  for each row when (old.status = 'pending' and new.status = 'accepted')
  execute function connect_people();

create function orvanta_send_contact_request(
  p_from_user_id uuid, p_to_user_id uuid, p_note text default ''
) returns jsonb
language plpgsql security definer set search_path = public as $$
declare
  sender uuid := require_own_id(p_from_user_id);
  refusal text := contact_request_refusal(sender, p_to_user_id);
begin
  if refusal is null and not exists (select from ov_users where id = p_to_user_id) then
    refusal := 'This person is no longer on Orvanta';
  end if;
  if refusal is not null then
    return jsonb_build_object('ok', false, 'error', refusal);
  end if;
  insert into ov_contact_requests (from_uid, to_uid, note)
  values (sender, p_to_user_id, coalesce(p_note, ''));
  return jsonb_build_object('ok', true, 'action', 'request_created');
end
$$;

create function orvanta_respond_contact_request(
  p_request_id text, p_responder_user_id uuid, p_action text
) returns jsonb
language plpgsql security definer set search_path = public as $$
declare
  responder uuid := require_own_id(p_responder_user_id);
  answered ov_contact_requests;
begin
  -- Accepting also answers a request in the other direction: if both accept at once, one has to wait.
  perform pg_advisory_xact_lock(
    hashtext(least(from_uid, to_uid)::text || greatest(from_uid, to_uid)::text)
  )
  from ov_contact_requests where id = p_request_id and to_uid = responder;
  update ov_contact_requests set status = p_action, updated_at = now()
  where id = p_request_id and to_uid = responder and status = 'pending'
    and p_action in ('accepted', 'rejected')
  returning * into answered;
  if answered.id is null then
    -- Answered before: the reply got lost, or both accepted at once. The same answer isn't an
    -- error.
    select * into answered from ov_contact_requests
    where id = p_request_id and to_uid = responder and status = p_action
      and (p_action = 'rejected' or (newest_relationship(from_uid, to_uid)).state = 'active');
  end if;
  if answered.id is null then
    return jsonb_build_object('ok', false, 'error', 'This request is no longer waiting for you.');
  end if;
  return jsonb_build_object(
    'ok', true,
    'requestType', answered.request_type,
    'relationshipId', case
      when p_action = 'accepted' then (newest_relationship(answered.from_uid, responder)).id
    end
  );
end
$$;

create function orvanta_list_contact_requests(
  p_user_id uuid, p_direction text, p_status text default 'pending'
) returns setof jsonb
language sql stable as $$
  select jsonb_build_object(
    'id', coalesce(firestore_doc_id, id), 'supabaseId', id,
    'fromUid', from_uid, 'fromName', from_name, 'fromPhone', from_phone, 'fromAvatar', from_avatar,
    'toUid', to_uid, 'toName', to_name, 'toPhone', to_phone, 'toAvatar', to_avatar,
    'note', note, 'requestType', request_type,
    'createdAt', floor(extract(epoch from created_at) * 1000)
  )
  from ov_contact_requests
  where status = p_status
    and (select require_own_id(p_user_id))
      = case p_direction when 'incoming' then to_uid else from_uid end
  order by created_at desc
$$;
