revoke delete on typing from anon, authenticated;

-- Phones use the key of a direct conversation, and the row id of a group.
create function takes_part_in(conversation_reference text) returns boolean
language sql stable security definer set search_path = public as $$
  select session_user_id() = any (direct_participants(conversation_reference))
    or conversation_reference in (select my_memberships.conversation_id::text from my_memberships())
$$;

create function may_type_in(conversation_reference text) returns boolean
language sql stable security definer set search_path = public as $$
  select takes_part_in(conversation_reference)
    and (people is null or may_write_to(me, (array_remove(people, me))[1]))
  from direct_participants(conversation_reference) people, session_user_id() me
$$;

create policy "members see who is typing" on typing
  for select using (takes_part_in(conversation_id));

create policy "people say what they do themselves" on typing
  for insert with check (user_id = (select session_user_id()) and may_type_in(conversation_id));

create policy "people change what they do themselves" on typing
  for update using (user_id = (select session_user_id())) with check (may_type_in(conversation_id));

grant insert (
  conversation_id, user_id, is_typing, activity_type, expires_at, updated_at
), update (is_typing, activity_type, expires_at, updated_at) on typing to anon;
