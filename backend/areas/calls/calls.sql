alter publication supabase_realtime add table ov_calls;

revoke delete on ov_calls from anon, authenticated;

create policy "both people see their call" on ov_calls
  for select using ((select session_user_id()) in (caller_user_id, receiver_user_id));
create policy "people call for themselves" on ov_calls
  for insert with check (caller_user_id = (select session_user_id()));

grant insert (
  call_id, caller_user_id, receiver_user_id, to_name, call_type, room_name, metadata
) on ov_calls to anon;
create policy "people report their calls" on ov_call_reports
  for insert with check (user_id = (select session_user_id()));

grant insert (id, note, events) on ov_call_reports to anon;

-- Whether the person has a live or ringing call in that room. Two people may have added others to their
-- call: if one of the two hangs up, the other may stay with those.
create function is_in_room(person uuid, room text) returns boolean
language sql stable security definer set search_path = public as $$
  with live as (
    select * from ov_calls
    where room_name = room
      and (status in ('connecting', 'connected')
        or status in ('dialing', 'ringing') and expires_at > now())
  )
  select exists (select from live where person in (caller_user_id, receiver_user_id))
    or exists (select from live) and exists (
      select from ov_calls
      where call_id = room and connected_at is not null
        and (person, terminated_by)
          in ((caller_user_id, 'receiver'), (receiver_user_id, 'caller'))
    )
$$;

-- Phones in a call report every 20 seconds, as long as they have a line.
create function note_in_call(call text) returns void
language sql security definer set search_path = public as $$
  insert into people_in_calls (user_id, room_name)
  select session_user_id(), room_name from ov_calls
  where call_id = call and session_user_id() in (caller_user_id, receiver_user_id)
  on conflict (user_id, room_name) do update set seen_at = excluded.seen_at
$$;

create function is_room(room text) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (select from ov_calls where room_name = room)
$$;

-- The group's name if the first member may call the second into that room, or null.
create function group_calling(one uuid, other uuid, room text, group_id text) returns text
language sql stable security definer set search_path = public as $$
  select title from ov_conversations
  where id = as_uuid(group_id) and type = 'group'
    and role_in(id, one) is not null and role_in(id, other) is not null
    and not has_blocked(other, one)
    and starts_with(room, 'groupcall_' || left(group_id, 28) || '_')
$$;

-- Closes expired calls of the pair: an app that was killed may have left one, which would block new ones.
create function close_expired_calls(one uuid, other uuid) returns void
language sql security definer set search_path = public as $$
  update ov_calls
  set status = 'missed', termination_reason = 'no_answer', terminated_by = 'system',
    ended_at = expires_at, updated_at = clock_timestamp()
  where status in ('dialing', 'ringing') and expires_at <= now()
    and least(caller_user_id, receiver_user_id) = least(one, other)
    and greatest(caller_user_id, receiver_user_id) = greatest(one, other)
$$;

-- Whether the caller has a call with somebody else, or the other has just gone offline. The caller's phone
-- closes calls that were left open, and explains the rest.
create function must_not_call_yet(caller uuid, receiver uuid) returns boolean
language sql stable set search_path = public as $$
  select exists (
    select from ov_calls
    where status in ('dialing', 'ringing', 'connecting', 'connected')
      and caller in (caller_user_id, receiver_user_id)
      and receiver not in (caller_user_id, receiver_user_id)
      and case when status in ('dialing', 'ringing') then expires_at > now()
        -- Whoever called others into a room may leave before them.
        else receiver_user_id = caller or not metadata ?| array['group_id', 'invited_by'] end
  ) or exists (
    select from ov_presence
    where user_id = receiver and lower(status) = 'offline'
      and last_seen_at > now() - interval '30 seconds'
  )
$$;

-- Sets or checks what phones must not choose: whom they call, the room, the names and the times. People
-- call their contacts, and the members of a group each other within a call of the group.
create function guard_new_call() returns trigger
language plpgsql as $$
declare
  caller uuid := new.caller_user_id;
  receiver uuid := new.receiver_user_id;
  group_id text := coalesce(new.metadata ->> 'group_id', new.metadata ->> 'groupId');
  group_name text := group_calling(caller, receiver, new.room_name, group_id);
begin
  -- The refusals below tell how the two are related.
  perform require_own_id(caller);
  if has_blocked_chat(receiver, caller)
    or group_id is null and not relationship_allows(caller, receiver, new.call_type || '_call')
    or group_id is not null and group_name is null then
    raise exception 'This person cannot be called at the moment.' using errcode = '42501';
  end if;
  -- A call gives access to its room, so nobody can create one in other people's rooms. The first call, whose
  -- id the room has, may be gone while others go on.
  if (new.room_name <> new.call_id or is_room(new.room_name)) and not is_in_room(caller, new.room_name) then
    raise exception 'You are not in this call.' using errcode = '42501';
  end if;
  if new.room_name = new.call_id and group_id is null and must_not_call_yet(caller, receiver) then
    raise exception 'This call cannot begin yet. Please try again.' using errcode = '42501';
  end if;
  perform close_expired_calls(caller, receiver);
  select display_name into new.from_name from ov_users where id = caller;
  new.metadata := jsonb_strip_nulls(new.metadata || jsonb_build_object(
    'group_id', group_id, 'groupId', group_id, 'group_name', group_name, 'groupName', group_name
  ));
  new.caller_uid := caller;
  new.from_uid := caller;
  new.receiver_uid := receiver;
  new.to_uid := receiver;
  new.livekit_room := new.room_name;
  new.is_video := new.call_type = 'video';
  -- The server then rings phones on which the app is closed.
  perform pg_notify('new_calls', new.call_id);
  return new;
end
$$;

create trigger guard_new_call before insert on ov_calls
  for each row when (current_user = 'anon') execute function guard_new_call();

-- Whoever leaves a group, or is removed from it, leaves its call too. A host's call ends for everyone.
create function leave_group_calls() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  update ov_calls
  set status = case when answered_at is null then 'cancelled' else 'ended' end,
    termination_reason = 'left_group', terminated_by = 'system', ended_at = now(),
    updated_at = clock_timestamp()
  where (caller_user_id = new.user_id or receiver_user_id = new.user_id)
    and metadata ->> 'group_id' = new.conversation_id::text
    and status in ('dialing', 'ringing', 'connecting', 'connected');
  return null;
end
$$;

create trigger leave_group_calls after update of member_status on ov_conversation_members
  for each row when (old.member_status = 'active' and new.member_status <> 'active')
  execute function leave_group_calls();
