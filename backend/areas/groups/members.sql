-- Includes those who left, for the names above their messages.
create function ov_group_list_members(p_session_token text, p_conversation_id uuid) returns table (
  membership_id uuid,
  user_id uuid,
  display_name text,
  photo_url text,
  group_role text,
  member_status text
)
language sql security definer set search_path = public as $$
  select require_member(p_session_token, p_conversation_id);
  select member.id, member.user_id, person.display_name, person.photo_url, member.role,
    member.member_status
  from ov_conversation_members member join ov_users person on person.id = member.user_id
  where conversation_id = p_conversation_id
  order by array_position(array['owner', 'administrator', 'member'], member.role), joined_at
$$;

-- The next sender must make a new key: later phones don't have the earlier one, and phones that
-- left must not get the next.
create function retire_group_key(conversation uuid) returns void
language sql as $$
  update ov_conversation_keys set retired_at = now()
  where conversation_id = conversation and retired_at is null
$$;

create function alert_members(conversation uuid) returns void
language sql as $$
  update ov_conversation_members set members_changed_at = now()
  where conversation_id = conversation and member_status = 'active'
$$;

create function end_membership(conversation uuid, person uuid, new_status text) returns void
language sql as $$
  select lock_conversations(array[conversation]);
  insert into ov_group_past_memberships (conversation_id, user_id, joined_at)
  select conversation_id, user_id, joined_at from ov_conversation_members
  where conversation_id = conversation and user_id = person
  on conflict do nothing;
  update ov_conversation_members set member_status = new_status, unread_count = 0
  where conversation_id = conversation and user_id = person;
$$;

-- A group whose owner is gone belongs to its longest-serving administrator, or else member.
create function pass_on_group(conversation uuid) returns void
language sql as $$
  update ov_conversation_members set role = 'owner'
  where id = (
    select member.id
    from ov_conversation_members member join ov_group_profiles using (conversation_id)
    where conversation_id = conversation and member_status = 'active' and deleted_at is null
    order by role <> 'administrator', joined_at
    limit 1
  )
$$;

-- Tells the group's other members. Also runs when an account is deleted.
create function follow_membership() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  conversation uuid := coalesce(new.conversation_id, old.conversation_id);
  was_active boolean := coalesce(old.member_status = 'active', false);
  is_active boolean := coalesce(new.member_status = 'active', false);
begin
  if (was_active, old.role) is not distinct from (is_active, new.role)
    or not exists (select from ov_group_profiles where conversation_id = conversation)
  then
    return null;
  end if;
  perform lock_conversations(array[conversation]);
  if was_active <> is_active then
    perform retire_group_key(conversation);
  end if;
  if not is_active then
    delete from ov_group_history_requests
    where conversation_id = conversation and requester_user_id = old.user_id and status = 'pending';
    -- Whoever comes back would read there what was written in their absence.
    delete from ov_seclusion_participants using ov_seclusions seclusion
    where seclusion_id = seclusion.id and conversation_id = conversation and user_id = old.user_id;
  end if;
  if tg_op = 'DELETE' and old.role = 'owner' then
    perform pass_on_group(conversation);
  end if;
  -- When a whole group goes, each member hears it from their own row.
  if exists (
    select from ov_group_profiles where conversation_id = conversation and deleted_at is null
  ) then
    perform alert_members(conversation);
  end if;
  return null;
end
$$;

create trigger follow_membership
  after insert or delete or update of role, member_status on ov_conversation_members
  for each row execute function follow_membership();

-- Members who write at this moment hold the conversation, and then wait for the person's row.
create function delete_account(person uuid) returns void
language plpgsql as $$
declare
  refusal text;
begin
  perform lock_conversations(
    array(select conversation_id from ov_conversation_members where user_id = person)
  );
  -- A case may have been opened meanwhile. Later ones wait for the row.
  perform from ov_users where id = person for update;
  refusal := money_left(person);
  if refusal is not null then
    raise exception '%', refusal using errcode = 'PT409';
  end if;
  delete from ov_users where id = person;
end
$$;

create function follow_new_phone() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  groups uuid[] := array(
    select conversation_id
    from ov_conversation_members join ov_group_profiles using (conversation_id)
    where user_id = new.user_id and member_status = 'active'
  );
begin
  perform lock_conversations(groups);
  perform retire_group_key(joined), alert_members(joined) from unnest(groups) joined;
  return null;
end
$$;

create trigger follow_new_phone after insert on ov_device_keys
  for each row execute function follow_new_phone();

create function ov_group_set_member_role(
  p_session_token text, p_conversation_id uuid, p_target_user_id uuid, p_new_role text
) returns void
language plpgsql security definer set search_path = public as $$
declare
  me uuid := require_owner(p_session_token, p_conversation_id);
begin
  perform lock_conversations(array[p_conversation_id]);
  update ov_conversation_members set role = checked_role(p_new_role)
  where conversation_id = p_conversation_id
    and user_id = p_target_user_id
    and member_status = 'active'
    and role not in ('owner', p_new_role);
  if found then
    perform note_group_event(
      p_conversation_id,
      case p_new_role when 'administrator' then 'admin_promoted' else 'admin_demoted' end,
      me,
      p_target_user_id
    );
  end if;
end
$$;

create function ov_group_remove_member(
  p_session_token text, p_conversation_id uuid, p_target_user_id uuid, p_reason text
) returns void
language plpgsql security definer set search_path = public as $$
declare
  me uuid := require_manager(p_session_token, p_conversation_id);
  target_role text;
begin
  perform lock_conversations(array[p_conversation_id]);
  target_role := role_in(p_conversation_id, p_target_user_id);
  if target_role is null then
    return;
  elsif target_role = 'owner' then
    raise exception 'The Group Owner cannot be removed.' using errcode = '42501';
  elsif target_role = 'administrator' then
    perform require_owner(p_session_token, p_conversation_id);
  end if;
  perform end_membership(p_conversation_id, p_target_user_id, 'removed');
  perform note_group_event(p_conversation_id, 'member_removed', me, p_target_user_id, p_reason);
end
$$;

create function ov_group_leave(p_session_token text, p_conversation_id uuid) returns void
language plpgsql security definer set search_path = public as $$
declare
  me uuid := require_member(p_session_token, p_conversation_id);
begin
  if role_in(p_conversation_id, me) = 'owner' then
    raise exception 'The Group Owner cannot leave while still owning the group. Use Delete Group for everyone if the group should be closed.';
  end if;
  perform end_membership(p_conversation_id, me, 'left');
  perform note_group_event(p_conversation_id, 'member_left', me);
end
$$;

create function ov_group_delete(
  p_session_token text, p_conversation_id uuid, p_confirmation_name text
) returns void
language plpgsql security definer set search_path = public as $$
declare
  me uuid := require_owner(p_session_token, p_conversation_id);
begin
  if trim(p_confirmation_name) is distinct from (
    select title from ov_conversations where id = p_conversation_id
  ) then
    raise exception 'Type the exact Group name to confirm deletion.';
  end if;
  perform lock_conversations(array[p_conversation_id]);
  update ov_group_profiles set deleted_at = now(), updated_at = now()
  where conversation_id = p_conversation_id;
  update ov_group_invitations set status = 'cancelled', decided_at = now()
  where conversation_id = p_conversation_id and status = 'pending';
  perform end_membership(conversation_id, user_id, 'removed') from ov_conversation_members
  where conversation_id = p_conversation_id and member_status = 'active';
  perform note_group_event(p_conversation_id, 'group_deleted', me);
end
$$;

-- Everything that a phone needs to restore its groups.
create function ov_group_recovery_snapshot(p_session_token text, p_device_id text) returns jsonb
language sql stable security definer set search_path = public as $$
  select jsonb_build_object(
    'groups', (
      select coalesce(jsonb_agg(mine), '[]') from ov_group_list_my_conversations(p_session_token) mine
    ),
    'invitations', (
      select coalesce(jsonb_agg(invitation), '[]')
      from ov_group_list_my_invitations(p_session_token, 'pending') invitation
    )
  )
$$;
