create function newest_relationship(one uuid, other uuid) returns ov_relationships
language sql stable security definer set search_path = public as $$
  select * from ov_relationships
  where low_user_id = least(one, other) and high_user_id = greatest(one, other)
  order by created_at desc limit 1
$$;

create function has_blocked(person uuid, other uuid) returns boolean
language sql stable as $$
  select exists (
    select from ov_relationship_blocks
    where user_id = person and blocked_user_id = other and blocked_until > now()
  )
$$;

-- Why the first person can't reach the second right now, or null.
create function relationship_refusal(one uuid, other uuid) returns text
language sql stable security definer set search_path = public as $$
  select case
    when not exists (select from ov_users where id = other) then 'counterpart_no_longer_on_orvanta'
    when newest.state is null then 'no_active_relationship'
    when newest.state <> 'active' then 'relationship_' || newest.state
    when has_blocked(one, other) or has_blocked(other, one) then 'temporarily_unavailable'
  end
  from (select (newest_relationship(one, other)).state) as newest
$$;

-- For presence, the sender looks and the receiver is seen.
create function relationship_allows(sender uuid, receiver uuid, capability text) returns boolean
language sql stable security definer set search_path = public as $$
  select capability in ('interaction', 'message', 'audio_call', 'video_call', 'presence')
    and relationship_refusal(sender, receiver) is null
$$;

-- Ends the active relationship and notifies the other person. Null if there is none.
create function end_relationship(actor uuid, counterpart uuid, end_state text) returns uuid
language sql security definer set search_path = public as $$
  with ended as (
    update ov_relationships set state = end_state, ended_at = now()
    where low_user_id = least(actor, counterpart) and high_user_id = greatest(actor, counterpart)
      and state = 'active'
    returning id
  ), noted as (
    insert into ov_relationship_events (user_id, actor_user_id, relationship_id, payload)
    select counterpart, actor, id,
      jsonb_build_object('actorUserId', actor, 'relationshipState', end_state)
    from ended
  )
  select id from ended
$$;

-- For a relationship that has already ended, since both ended it at once or a reply got lost. It
-- can still be terminated, which also removes it from the actor's phone.
create function end_relationship_again(actor uuid, counterpart uuid, end_state text) returns uuid
language sql as $$
  with ended as (
    select id from newest_relationship(actor, counterpart) where end_state in (state, 'terminated')
  ), heard as (
    delete from ov_relationship_events
    where user_id = actor and relationship_id in (select id from ended)
  )
  select id from ended
$$;

create function leave_relationships() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  insert into ov_departed_users (id, phone_key) values (old.id, phone_key(old.phone));
  perform end_relationship(
    old.id,
    case when low_user_id = old.id then high_user_id else low_user_id end,
    'counterpart_deleted'
  )
  from ov_relationships
  where state = 'active' and old.id in (low_user_id, high_user_id);
  return old;
end
$$;

create trigger leave_relationships before delete on ov_users
  for each row execute function leave_relationships();

-- The new account of someone whom the caller knew by a deleted one, or null.
create function returned_user_id(asker uuid, historical_id uuid, phone text) returns uuid
language sql stable as $$
  select person.id
  from ov_departed_users departed
  join ov_users person on phone_key(person.phone) = departed.phone_key
  where departed.id = historical_id
    and departed.phone_key = phone_key(returned_user_id.phone)
    and person.id <> asker
    and exists (
      select from ov_relationships
      where low_user_id = least(asker, historical_id) and high_user_id = greatest(asker, historical_id)
    )
$$;
