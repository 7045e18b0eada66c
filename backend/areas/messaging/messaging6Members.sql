create function invitation_status(invitation ov_group_invitations) returns text
language sql stable as $$
  select case
    when invitation.status = 'pending' and invitation.expires_at <= now() then 'expired'
    else invitation.status
  end
$$;

create function described_invitation(invitation ov_group_invitations) returns jsonb
language sql stable as $$
  select jsonb_build_object(
    'invitation_id', invitation.id,
    'conversation_id', invitation.conversation_id,
    'invited_user_id', invitation.invited_user_id,
    'invited_display_name', display_name_of(invitation.invited_user_id),
    'invited_photo_url', photo_of(invitation.invited_user_id),
    'invitation_status', invitation_status(invitation),
    'proposed_role', invitation.proposed_role,
    'inviter_display_name', display_name_of(invitation.inviter_user_id),
    'message', invitation.message,
    'group_name', title,
    'group_type', group_type,
    'group_image_url', group_image_url,
    'purpose', purpose,
    'description', description,
    'expires_at', invitation.expires_at,
    'created_at', invitation.created_at
  )
  from ov_conversations join ov_group_profiles on conversation_id = id
  where id = invitation.conversation_id
$$;

-- Whoever has an open invitation keeps it, with the new time.
create function invite_to_group(
  conversation uuid, inviter uuid, invitee uuid, proposed text, message text, hours numeric
) returns uuid
language plpgsql as $$
declare
  invitation uuid;
begin
  if hours not between 1 and 2160 then
    raise exception 'Invitation expiry must be between 1 hour and 90 days.';
  elsif not exists (select from ov_users where id = invitee) then
    raise exception 'This person is no longer on Orvanta.';
  elsif role_in(conversation, invitee) is not null then
    raise exception 'This person is already a member of the group.';
  elsif has_blocked(invitee, inviter) then
    raise exception 'This person cannot be invited at the moment.';
  end if;
  update ov_group_invitations set status = 'expired'
  where conversation_id = conversation and invited_user_id = invitee
    and status = 'pending' and expires_at <= now();
  insert into ov_group_invitations (
    conversation_id, invited_user_id, inviter_user_id, proposed_role, message, expires_at
  )
  values (conversation, invitee, inviter, proposed, message, now() + hours * interval '1 hour')
  on conflict (conversation_id, invited_user_id) where status = 'pending' do update
  set inviter_user_id = excluded.inviter_user_id,
    proposed_role = excluded.proposed_role,
    message = excluded.message,
    expires_at = excluded.expires_at
  returning id into invitation;
  return invitation;
end
$$;

create function ov_group_invite_member(
  p_session_token text,
  p_conversation_id uuid,
  p_invited_user_id uuid,
  p_proposed_role text,
  p_message text,
  p_expires_in_hours numeric
) returns uuid
language plpgsql security definer set search_path = public as $$
declare
  me uuid := require_manager(p_session_token, p_conversation_id);
begin
  if p_proposed_role <> 'member' then
    perform require_owner(p_session_token, p_conversation_id);
  end if;
  return invite_to_group(
    p_conversation_id, me, p_invited_user_id, checked_role(p_proposed_role), p_message,
    p_expires_in_hours
  );
end
$$;

create function checked_role(role text) returns text
language plpgsql immutable as $$
begin
  if role is null or role not in ('administrator', 'member') then
    raise exception 'A person in a group is an administrator or a member.';
  end if;
  return role;
end
$$;

create function ov_group_list_my_invitations(p_session_token text, p_status text)
returns setof jsonb
language sql stable security definer set search_path = public as $$
  select described_invitation(invitation) from ov_group_invitations invitation
  where invited_user_id = require_session(p_session_token)
    and invitation_status(invitation) = coalesce(p_status, invitation_status(invitation))
  order by created_at desc
$$;

create function ov_group_get_my_invitation_details(p_session_token text, p_invitation_id uuid)
returns setof jsonb
language sql stable security definer set search_path = public as $$
  select described_invitation(invitation) from ov_group_invitations invitation
  where id = p_invitation_id and invited_user_id = require_session(p_session_token)
$$;

create function ov_group_list_invitations(p_session_token text, p_conversation_id uuid)
returns setof jsonb
language sql security definer set search_path = public as $$
  select require_manager(p_session_token, p_conversation_id);
  select described_invitation(invitation) from ov_group_invitations invitation
  where conversation_id = p_conversation_id
  order by created_at desc
$$;

create function ov_group_revoke_invitation(
  p_session_token text, p_invitation_id uuid, p_reason text
) returns void
language plpgsql security definer set search_path = public as $$
begin
  perform require_manager(
    p_session_token, (select conversation_id from ov_group_invitations where id = p_invitation_id)
  );
  update ov_group_invitations set status = 'cancelled', reason = p_reason, decided_at = now()
  where id = p_invitation_id and status = 'pending';
  if not found then
    raise exception 'This invitation has already been decided.';
  end if;
end
$$;

create function ov_group_respond_invitation(
  p_session_token text, p_invitation_id uuid, p_accept boolean, p_reason text
) returns void
language plpgsql security definer set search_path = public as $$
declare
  me uuid := require_session(p_session_token);
  answer text := case when p_accept then 'accepted' else 'rejected' end;
  invitation ov_group_invitations;
begin
  select * into invitation from ov_group_invitations
  where id = p_invitation_id and invited_user_id = me;
  if invitation.id is null then
    raise exception 'This invitation is unavailable or no longer belongs to this account.';
  elsif invitation.status = answer then
    -- The phone didn't hear that its first attempt got through.
    return;
  elsif invitation_status(invitation) = 'expired' then
    raise exception 'This invitation can no longer be accepted. Ask a Group Owner or Admin to issue a new invitation.';
  elsif invitation.status <> 'pending' then
    raise exception 'This invitation has already been decided and cannot be used again.';
  elsif p_accept and not exists (select from active_device_keys(array[me])) then
    -- Without a key of its own the phone could read nothing, and the group would wait for it.
    raise exception 'ORVANTA_GROUP_UPGRADE_REQUIRED';
  end if;
  update ov_group_invitations set status = answer, reason = p_reason, decided_at = now()
  where id = p_invitation_id;
  if p_accept then
    insert into ov_conversation_members (conversation_id, user_id, role)
    values (invitation.conversation_id, me, invitation.proposed_role)
    on conflict (conversation_id, user_id) do update
    set role = excluded.role, member_status = 'active', joined_at = now(), unread_count = 0;
    perform note_group_event(invitation.conversation_id, 'member_joined', me);
  end if;
end
$$;

-- Those who left stay in the list, which gives their messages a name.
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

-- The next sender has to make a key that those who are gone don't have.
create function retire_group_key(conversation uuid) returns void
language sql as $$
  update ov_conversation_keys set retired_at = now()
  where conversation_id = conversation and retired_at is null
$$;

create function end_membership(conversation uuid, person uuid, new_status text) returns void
language sql as $$
  insert into ov_group_past_memberships (conversation_id, user_id, joined_at)
  select conversation_id, user_id, joined_at from ov_conversation_members
  where conversation_id = conversation and user_id = person
  on conflict do nothing;
  update ov_conversation_members set member_status = new_status, unread_count = 0
  where conversation_id = conversation and user_id = person;
$$;

-- Tells the others of a group. Also a deleted account takes its memberships with it.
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
  if was_active and not is_active then
    perform retire_group_key(conversation);
  end if;
  update ov_conversation_members set members_changed_at = now()
  where conversation_id = conversation and member_status = 'active';
  return null;
end
$$;

create trigger follow_membership
  after insert or delete or update of role, member_status on ov_conversation_members
  for each row execute function follow_membership();

create function ov_group_set_member_role(
  p_session_token text, p_conversation_id uuid, p_target_user_id uuid, p_new_role text
) returns void
language plpgsql security definer set search_path = public as $$
declare
  me uuid := require_owner(p_session_token, p_conversation_id);
begin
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
  target_role text := role_in(p_conversation_id, p_target_user_id);
begin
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
  update ov_group_profiles set deleted_at = now(), updated_at = now()
  where conversation_id = p_conversation_id;
  update ov_group_invitations set status = 'cancelled', decided_at = now()
  where conversation_id = p_conversation_id and status = 'pending';
  perform end_membership(conversation_id, user_id, 'removed') from ov_conversation_members
  where conversation_id = p_conversation_id and member_status = 'active';
  perform note_group_event(p_conversation_id, 'group_deleted', me);
end
$$;

-- All that a phone needs to find its groups again after it lost them.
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
