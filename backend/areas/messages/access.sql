alter publication supabase_realtime add table
  ov_messages, ov_conversation_members, typing, ov_group_profiles, ov_group_invitations;

-- Whatever changes several members' rows, or their conversation's keys, begins with this: otherwise
-- two that lock them in another order wait for each other. New messages only need the key.
create function lock_conversations(conversations uuid[]) returns void
language sql as $$
  select from ov_conversations where id = any (conversations) order by type, id for no key update
$$;

-- Phones follow their own membership: it tells them that something of the conversation has changed.
create function touch_memberships(conversation uuid) returns void
language sql as $$
  select lock_conversations(array[conversation]);
  update ov_conversation_members set changed_at = now()
  where conversation_id = conversation and member_status = 'active'
$$;

-- Under which key two people have their direct conversation.
create function direct_key(one uuid, other uuid) returns text
language sql immutable as $$ select least(one, other)::text || '_' || greatest(one, other)::text $$;

-- With whom one of its two people has a direct conversation. Quicker than `direct_participants`, where there
-- are thousands of them.
create function counterpart_in(conversation_key text, person uuid) returns text
language sql immutable as $$ select trim(replace(conversation_key, person::text, ''), '_') $$;

-- The caller's conversations, with the time of joining and the role.
create function my_memberships() returns table (
  conversation_id uuid, since timestamptz, role text
)
language plpgsql stable security definer set search_path = public as $$
begin
  return query
    select member.conversation_id, joined_at, member.role from ov_conversation_members member
    where user_id = session_user_id() and member_status = 'active';
end
$$;

-- Whether the first person has blocked the second in their chat.
create function has_blocked_chat(person uuid, other uuid) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (
    select from ov_chat_settings where owner_uid = person and contact_uid = other and blocked
  )
$$;

create function may_write_to(sender uuid, receiver uuid) returns boolean
language sql stable as $$
  select relationship_allows(sender, receiver, 'message')
    and not has_blocked_chat(receiver, sender)
$$;

revoke delete on ov_conversations from anon, authenticated;

create policy "members read" on ov_conversations
  for select using (
    id = any (array(select conversation_id from my_memberships()))
    or direct_participants(conversation_key) @> array[(select session_user_id())]
  );

create policy "people open direct conversations of their own" on ov_conversations
  for insert with check (
    type = 'direct' and (select session_user_id()) = any (direct_participants(conversation_key))
  );

create policy "members keep the preview" on ov_conversations
  for update using (id in (select conversation_id from my_memberships()));

grant insert (conversation_key, type, last_message_at),
  update (last_message_at)
  on ov_conversations to anon;

-- Whoever opens a direct conversation is a member at once. The other person only once the two are
-- connected, so that nobody can get into a stranger's list. The two may connect while the conversation
-- is being opened: the lock lets the later of the two see the earlier.
create function add_direct_members() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  opened ov_conversations;
  people uuid[];
begin
  if tg_table_name = 'ov_relationships' then
    people := array[new.low_user_id, new.high_user_id];
    perform pg_advisory_xact_lock(hashtext(direct_key(people[1], people[2])));
    select * into opened from ov_conversations where conversation_key = direct_key(people[1], people[2]);
  else
    opened := new;
    people := direct_participants(new.conversation_key);
    perform pg_advisory_xact_lock(hashtext(new.conversation_key));
  end if;
  insert into ov_conversation_members (conversation_id, user_id, role)
  select opened.id, person, case when person = opened.created_by_user_id then 'admin' else 'member' end
  from unnest(people) person
  where opened.id is not null
    and (person = session_user_id() or (newest_relationship(people[1], people[2])).id is not null)
  on conflict do nothing;
  return null;
end
$$;

create trigger add_direct_members after insert on ov_conversations
  for each row when (new.type = 'direct') execute function add_direct_members();

create trigger add_direct_members after insert on ov_relationships
  for each row execute function add_direct_members();

-- The preview, which the other person sees, comes from the server. All that a phone can do is move a
-- conversation up in the lists.
create function guard_conversation() returns trigger
language plpgsql as $$
begin
  -- No time without a message: a chat that was only opened doesn't move up. Nor does one with somebody to
  -- whom the person may not write.
  new.last_message_at := greatest(
    old.last_message_at,
    case when new.last_message_at is not null and may_type_in(new.conversation_key)
      then least(new.last_message_at, now()) end
  );
  new.created_by_user_id := coalesce(old.created_by_user_id, session_user_id());
  new.updated_at := now();
  return new;
end
$$;

create trigger guard_conversation before insert or update on ov_conversations
  for each row when (current_user = 'anon') execute function guard_conversation();

revoke delete on ov_conversation_members from anon, authenticated;

create function is_direct_member(conversation_id uuid, user_id uuid) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (
    select from ov_conversations conversation
    where conversation.id = conversation_id and type = 'direct'
      and user_id = any (direct_participants(conversation_key))
  )
$$;

-- The rows of a group's other members are hidden, as they change with every message.
create policy "people see themselves and whom they talk to" on ov_conversation_members
  for select using (
    user_id = (select session_user_id())
    or conversation_id in (select conversation_id from my_memberships())
      and is_direct_member(conversation_id, user_id)
  );

revoke delete on ov_group_profiles, ov_group_invitations from anon, authenticated;

create policy "members follow" on ov_group_profiles
  for select using (conversation_id in (select conversation_id from my_memberships()));

create policy "managers and the invited follow" on ov_group_invitations
  for select using (
    invited_user_id = (select session_user_id())
    or conversation_id in (select conversation_id from my_memberships() where role <> 'member')
  );
