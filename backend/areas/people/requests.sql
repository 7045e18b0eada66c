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

-- The caller, for procedures that also get the caller's id: it must be their own.
create function require_own_id(claimed uuid) returns uuid
language plpgsql stable as $$
begin
  if claimed is null or claimed is distinct from session_user_id() then
    raise exception 'Sign in again to go on.' using errcode = '42501';
  end if;
  return claimed;
end
$$;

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

create function public_identity(person ov_users) returns jsonb
language sql immutable as $$
  select jsonb_build_object(
    'ovUserId', person.id,
    'name', person.display_name,
    'phone', person.phone,
    'avatar', coalesce(person.photo_url, '')
  )
$$;

-- A pattern for texts that contain this one. Its own wildcards have no effect.
create function containing(part text) returns text
language sql immutable as $$ select '%' || regexp_replace(part, '([\\%_])', '\\\1', 'g') || '%' $$;

-- Patterns for the words of a search, each of which has to be in the text, the longest first. None fits
-- every text.
create function patterns_of(search text) returns text[]
language sql immutable as $$
  select array(
    select containing(word) from regexp_split_to_table(trim(search), '\s+') word where word <> ''
    order by length(word) desc
  )
$$;

-- Indexes find up to three words; the others are compared. The shortest comes first, as indexes don't know
-- words of one or two letters: so these refuse at once what the others have found.
create function has_all(words text, patterns text[]) returns boolean
language sql immutable as $$
  select words like coalesce(patterns[3], '%') and words like coalesce(patterns[2], '%')
    and words like coalesce(patterns[1], '%')
    and (cardinality(patterns) <= 3 or words like all (patterns))
$$;

-- For what a person may do so often only: each time counts for a while, and after `most` of it at once, the
-- next time has to wait.
create function count_use(what text, worth interval, most interval, person uuid, refusal text) returns void
language plpgsql security definer set search_path = public as $$
declare
  until timestamptz;
begin
  insert into ov_use_limits as used (user_id, use, counted_until) values (person, what, now() + worth)
  on conflict (user_id, use) do update set counted_until = greatest(used.counted_until, now()) + worth
  returning counted_until into until;
  if until > now() + most then
    raise exception '%', refusal using errcode = 'PT429';
  end if;
end
$$;

-- Nobody gets to list everybody.
create function count_search(worth interval, person uuid default session_user_id()) returns void
language sql as $$
  select count_use(
    'searches', worth, '10 minutes', person,
    'You have searched for many people. Wait a few minutes, then try again.'
  )
$$;

-- Strangers see a number only if they know all of it, in any spelling.
create function identity_by_number(person ov_users, number text) returns jsonb
language sql immutable as $$
  select public_identity(person) || case
    when phone_key(person.phone) = phone_key(number) then '{}' else '{"phone": ""}'::jsonb
  end
$$;

-- Finds names by their words in any order, and whole numbers.
create function orvanta_search_users_for_contact(p_query text, p_requester_uid uuid)
returns setof jsonb
language plpgsql security definer set search_path = public
-- Each search is planned for its own words: an index finds rare ones, and common ones are everywhere.
set plan_cache_mode = force_custom_plan as $$
declare
  me uuid := require_own_id(p_requester_uid);
  words text[] := patterns_of(plain_letters(p_query));
  number text := case when p_query !~ '[^\d\s()+-]' then p_query end;
begin
  if trim(p_query) = '' then
    return;
  end if;
  perform count_search('10 seconds');
  return query
    select identity_by_number(person, number) from ov_users person
    where person.id <> me
      and (has_all(plain_letters(display_name), words) or phone_key(phone) = phone_key(number))
    order by display_name, created_at
    limit 25;
end
$$;

-- For the staff. It also finds parts of numbers, and ids by their beginning, which stands for people.
create function orvanta_search_users_for_staff(p_query text) returns setof jsonb
language plpgsql stable security definer set search_path = public
set plan_cache_mode = force_custom_plan as $$
declare
  words text[] := patterns_of(plain_letters(p_query));
  digits text := case when p_query !~ '[^\d\s()+-]' then ltrim(regexp_replace(p_query, '\D', '', 'g'), '0') end;
  known text := replace(substring(trim(p_query) from '(?i)^[\da-f]{8}(?:-[\da-f-]{27})?$'), '-', '');
begin
  if trim(p_query) = '' or not sees_people() then
    return;
  end if;
  return query
    select to_jsonb(person) from ov_users person
    where has_all(plain_letters(display_name), words)
      or phone_key(phone) like containing(nullif(digits, ''))
      or person.id between rpad(known, 32, '0')::uuid and rpad(known, 32, 'f')::uuid
    order by display_name, created_at
    limit 25;
end
$$;

-- If an old id and a number belong to different people, nobody can say who is meant.
create function orvanta_resolve_contact_identity(
  p_requester_user_id uuid, p_legacy_uid text, p_phone text
) returns jsonb
language plpgsql security definer set search_path = public as $$
begin
  perform require_own_id(p_requester_user_id);
  perform count_search('1 second');
  return (
    select case count(*)
      when 0 then jsonb_build_object('status', 'unresolved')
      when 1 then jsonb_build_object(
        'status', 'resolved', 'user', jsonb_agg(identity_by_number(person, p_phone)) -> 0
      )
      else jsonb_build_object('status', 'ambiguous')
    end
    from ov_users person
    where person.id = as_uuid(p_legacy_uid) or phone_key(person.phone) = phone_key(p_phone)
  );
end
$$;
