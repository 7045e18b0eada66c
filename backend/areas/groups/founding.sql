-- Creates a group with its owner.
create function create_group(
  owner uuid,
  token text,
  group_name text,
  group_type text,
  description text,
  purpose text,
  group_image_url text
) returns uuid
language plpgsql as $$
declare
  conversation uuid := gen_random_uuid();
begin
  -- With a time, so that a new group is at the top of the list.
  insert into ov_conversations (
    id, conversation_key, type, title, created_by_user_id, last_message, last_message_at
  )
  values (
    conversation, conversation, 'group', checked_group_name(group_name), owner,
    'Group created: ' || checked_group_name(group_name), now()
  );
  insert into ov_conversation_members (conversation_id, user_id, role)
  values (conversation, owner, 'owner');
  insert into ov_group_profiles (
    conversation_id, group_type, purpose, description, group_image_url, creation_token,
    created_by_user_id
  )
  values (
    conversation, group_type, checked_purpose(purpose), checked_purpose(description),
    group_image_url, token, owner
  );
  return conversation;
end
$$;

-- Who got no answer to the first request may have changed something before trying again.
create function change_founded_group(
  session_token text,
  conversation uuid,
  new_name text,
  new_purpose text,
  new_description text,
  new_image_url text,
  invitees uuid[],
  expiry_hours numeric
) returns void
language plpgsql as $$
declare
  me uuid := require_manager(session_token, conversation);
begin
  if not exists (
    select from ov_conversations where id = conversation and title = checked_group_name(new_name)
  ) then
    perform ov_group_update_name(session_token, conversation, new_name);
  end if;
  if not exists (
    select from ov_group_profiles
    where conversation_id = conversation and purpose = checked_purpose(new_purpose)
  ) then
    perform ov_group_update_purpose(session_token, conversation, new_purpose, new_description);
  end if;
  perform ov_group_update_image(session_token, conversation, new_image_url);
  update ov_group_invitations set status = 'cancelled', decided_at = now()
  where conversation_id = conversation and status = 'pending' and invited_user_id <> all (invitees);
  perform invite_to_group(conversation, me, invitee, 'member', null, expiry_hours)
  from unnest(invitees) invitee
  where not exists (
    select from ov_group_invitations
    where conversation_id = conversation and invited_user_id = invitee and status <> 'cancelled'
  );
end
$$;

-- A repeated request finds the group of the first one.
create function ov_group_create_atomic(
  p_session_token text,
  p_creation_token text,
  p_group_name text,
  p_group_type text,
  p_description text,
  p_purpose text,
  p_group_image_url text,
  p_member_user_ids uuid[],
  p_invitation_expiry_hours numeric
) returns uuid
language plpgsql security definer set search_path = public as $$
declare
  me uuid := require_session(p_session_token);
  conversation uuid;
begin
  -- A repeated request waits for the first one.
  perform pg_advisory_xact_lock(hashtext(p_creation_token));
  select conversation_id into conversation from ov_group_profiles
  where created_by_user_id = me and creation_token = p_creation_token;
  if conversation is not null then
    perform change_founded_group(
      p_session_token, conversation, p_group_name, p_purpose, p_description, p_group_image_url,
      p_member_user_ids, p_invitation_expiry_hours
    );
    return conversation;
  end if;
  if length(trim(p_purpose)) not between 3 and 500 and trim(p_purpose) <> '' then
    raise exception 'Add a clear group purpose between 3 and 500 characters.';
  elsif me = any (p_member_user_ids) then
    raise exception 'You are already the Group Owner and cannot also be an invitee.';
  elsif (select count(distinct invitee) from unnest(p_member_user_ids) invitee) < 2 then
    raise exception 'Select at least two people to create this group.';
  end if;
  conversation := create_group(
    me, p_creation_token, p_group_name, p_group_type, p_description, p_purpose, p_group_image_url
  );
  perform invite_to_group(conversation, me, invitee, 'member', null, p_invitation_expiry_hours)
  from unnest(p_member_user_ids) invitee;
  return conversation;
end
$$;
