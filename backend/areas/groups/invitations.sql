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

-- An open invitation stays, with a new end.
create function invite_to_group(
  conversation uuid, inviter uuid, invitee uuid, proposed text, message text, hours numeric
) returns uuid
language plpgsql as $$
declare
  invitation uuid;
begin
  if hours not between 1 and 2160 then
    raise exception 'Invitation expiry must be between 1 hour and 90 days.';
  end if;
  -- The person may be accepting an earlier invitation at this moment.
  perform lock_conversations(array[conversation]);
  if not exists (select from ov_users where id = invitee) then
    raise exception 'This person is no longer on Orvanta.';
  elsif role_in(conversation, invitee) is not null then
    raise exception 'This person is already a member of the group.';
  elsif not may_write_to(inviter, invitee) then
    raise exception '% cannot be invited at the moment.', display_name_of(invitee);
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
  perform lock_conversations(
    array(select conversation_id from ov_group_invitations where id = p_invitation_id)
  );
  -- Locked, as a manager may be revoking it.
  select * into invitation from ov_group_invitations
  where id = p_invitation_id and invited_user_id = me
  for update;
  if invitation.id is null then
    raise exception 'This invitation is unavailable or no longer belongs to this account.';
  elsif invitation.status = answer then
    -- The first attempt got through, but the phone missed the answer.
    return;
  elsif invitation_status(invitation) = 'expired' then
    raise exception 'This invitation can no longer be accepted. Ask a Group Owner or Admin to issue a new invitation.';
  elsif invitation.status <> 'pending' then
    raise exception 'This invitation has already been decided and cannot be used again.';
  elsif p_accept and not exists (select from active_device_keys(array[me])) then
    -- Without a key, the phone couldn't read anything, and the group would wait for it.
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
