-- Changes of a call's status. Each expects the current status, so that only one of two phones wins.
-- The person comes from the session, and p_actor_uid is ignored.

create function ov_transition_call(
  p_call_id text, p_expected_statuses text[], p_new_status text,
  p_termination_reason text default null, p_terminated_by text default null, p_actor_uid text default null
) returns setof ov_calls
language sql security definer set search_path = public as $$
  update ov_calls
  set status = p_new_status,
    ringing_at = case when p_new_status = 'ringing' then now() else ringing_at end,
    connected_at = case when p_new_status = 'connected' then now() else connected_at end,
    updated_at = clock_timestamp()
  where call_id = p_call_id and status = any (p_expected_statuses)
    and (
      (status, p_new_status) = ('dialing', 'ringing')
        and receiver_user_id = session_user_id() and expires_at > now()
      or (status, p_new_status) = ('connecting', 'connected')
        and session_user_id() in (caller_user_id, receiver_user_id)
    )
  returning *
$$;

-- Tells the phones of one person apart, without naming the session to the other side.
create function phone_in_call(call_id text) returns text
language sql stable as $$
  select encode(token_hash(call_id || (
    nullif(current_setting('request.headers', true), '')::json ->> 'x-orvanta-session'
  )), 'hex')
$$;

-- Also accepts "dialing": a fast answer can arrive before the phone has reported "ringing". The phone that has
-- answered may ask again, as it may not have heard that it has.
create function ov_answer_call(p_call_id text, p_receiver_uid uuid) returns setof ov_calls
language sql security definer set search_path = public as $$
  update ov_calls
  set status = 'connecting', answered_at = now(), updated_at = clock_timestamp(),
    metadata = metadata || jsonb_build_object('answered_on', phone_in_call(p_call_id))
  where call_id = p_call_id and receiver_user_id = require_own_id(p_receiver_uid)
    and (status in ('dialing', 'ringing') and expires_at > now()
      or status = 'connecting' and metadata ->> 'answered_on' = phone_in_call(p_call_id))
  returning *
$$;

-- Lets a member into the running call of their group without ringing anybody, as if they had answered its
-- host. Returns nothing if no host is in a call of the group.
create function ov_return_to_group_call(p_group_id uuid) returns setof ov_calls
language plpgsql security definer set search_path = public as $$
declare
  person uuid := session_user_id();
  call ov_calls;
begin
  select ov_calls.* into call
  from ov_calls join ov_presence on user_id = from_uid
  where from_uid in (select user_id from ov_conversation_members where conversation_id = p_group_id)
    and from_uid <> person and metadata ->> 'group_id' = p_group_id::text
    and ov_calls.created_at > now() - interval '12 hours'
    and (ov_calls.status in ('connecting', 'connected')
      or ov_calls.status in ('dialing', 'ringing') and expires_at > now())
    and group_calling(from_uid, person, room_name, p_group_id::text) is not null
    -- Phones in a call report every 20 seconds. After a crash, records stay open without anybody there.
    and call_status <> '' and ov_presence.updated_at > now() - interval '1 minute'
  order by ov_calls.created_at desc
  limit 1;
  if not found then
    return;
  end if;
  perform close_expired_calls(call.from_uid, person);
  call.id := gen_random_uuid();
  call.call_id := call.room_name || '__return__' || call.id;
  call.receiver_user_id := person;
  call.receiver_uid := person;
  call.to_uid := person;
  select display_name into call.to_name from ov_users where id = person;
  call.status := 'connecting';
  call.created_at := clock_timestamp();
  call.updated_at := call.created_at;
  call.started_at := call.created_at;
  call.answered_at := call.created_at;
  call.connected_at := null;
  call.metadata := call.metadata - 'toAvatar' || jsonb_build_object(
    'parent_call_id', call.room_name, 'parentCallId', call.room_name
  );
  return query insert into ov_calls values (call.*) on conflict do nothing returning *;
end
$$;

-- A phone without a connection tells later how long ago people hung up. One that has lost the answer to its
-- answer ends the call only if that has arrived: another phone of the person may be talking. That may also be so
-- if a phone ends a call that it doesn't know, as the person wants to call somebody else. It then ends only if
-- nothing was heard of the person in it for longer than phones are silent on a bad line.
create function ov_terminate_call(
  p_call_id text, p_final_status text, p_reason text default null, p_terminated_by text default 'system',
  p_actor_uid text default null, p_seconds_ago numeric default 0, p_only_if_answered_here boolean default false,
  p_only_if_deserted boolean default false
) returns setof ov_calls
language plpgsql security definer set search_path = public as $$
declare
  call ov_calls;
  own_part text;
  left_at timestamptz := now() - make_interval(secs => p_seconds_ago);
begin
  -- Locked, as the call may be answered on another device at this moment.
  select * into call from ov_calls where call_id = p_call_id for no key update;
  own_part := case session_user_id()
    when call.caller_user_id then 'caller' when call.receiver_user_id then 'receiver'
  end;
  if own_part is null or p_terminated_by not in (own_part, 'system') then
    raise exception 'This call is not yours to end.' using errcode = '42501';
  end if;
  if call.status in ('cancelled', 'declined', 'missed', 'ended') or p_only_if_answered_here
    and call.metadata ->> 'answered_on' is distinct from phone_in_call(p_call_id)
  then
    return next call;
    return;
  end if;
  if p_only_if_deserted then
    left_at := greatest(call.answered_at, call.connected_at, (
      select seen_at from people_in_calls where user_id = session_user_id() and room_name = call.room_name
    ));
    if left_at > now() - interval '90 seconds' then
      return next call;
      return;
    end if;
  end if;
  if p_final_status <> all (case
    when call.status in ('dialing', 'ringing') then array['cancelled', 'declined', 'missed']
    else array['ended']
  end) then
    raise exception 'A call that is % cannot become %.', call.status, p_final_status
      using errcode = '55000';
  end if;
  return query
    update ov_calls
    set status = p_final_status, termination_reason = coalesce(p_reason, p_final_status),
      terminated_by = p_terminated_by, updated_at = clock_timestamp(),
      ended_at = least(now(), greatest(
        coalesce(connected_at, answered_at, created_at), left_at
      ))
    where call_id = p_call_id
    returning *;
end
$$;

-- Does nothing here. The hosted server may delete calls that all phones have stored.
create function ov_ack_local_call_history(p_call_id text, p_device_id text default null) returns void
language sql as $$ select from ov_calls where call_id = p_call_id $$;
