-- For groups founded with a charter. No screen uses it yet.

create function ov_group_create(
  p_session_token text,
  p_group_name text,
  p_group_type text,
  p_description text,
  p_purpose text,
  p_group_image_url text,
  p_membership_policy text,
  p_notification_policy text,
  p_official_purpose text,
  p_responsible_authority text,
  p_membership_rules text,
  p_retention_rule text,
  p_required_roles text[]
) returns uuid
language plpgsql security definer set search_path = public as $$
declare
  conversation uuid := create_group(
    require_session(p_session_token), null, p_group_name, p_group_type, p_description, p_purpose,
    p_group_image_url
  );
begin
  update ov_group_profiles set charter = jsonb_strip_nulls(jsonb_build_object(
    'membership_policy', p_membership_policy,
    'notification_policy', p_notification_policy,
    'official_purpose', p_official_purpose,
    'responsible_authority', p_responsible_authority,
    'membership_rules', p_membership_rules,
    'retention_rule', p_retention_rule,
    'required_roles', p_required_roles
  ))
  where conversation_id = conversation;
  return conversation;
end
$$;

-- People become members only by accepting.
create function ov_group_add_initial_members(
  p_session_token text, p_conversation_id uuid, p_member_user_ids uuid[], p_group_role text
) returns void
language sql security definer set search_path = public as $$
  select ov_group_invite_member(p_session_token, p_conversation_id, member, p_group_role, null, 72)
  from unnest(p_member_user_ids) member
$$;

create function ov_group_create_with_members(
  p_session_token text,
  p_group_name text,
  p_group_type text,
  p_description text,
  p_purpose text,
  p_group_image_url text,
  p_membership_policy text,
  p_notification_policy text,
  p_official_purpose text,
  p_responsible_authority text,
  p_membership_rules text,
  p_retention_rule text,
  p_required_roles text[],
  p_member_user_ids uuid[]
) returns uuid
language plpgsql security definer set search_path = public as $$
declare
  conversation uuid := ov_group_create(
    p_session_token, p_group_name, p_group_type, p_description, p_purpose, p_group_image_url,
    p_membership_policy, p_notification_policy, p_official_purpose, p_responsible_authority,
    p_membership_rules, p_retention_rule, p_required_roles
  );
begin
  perform ov_group_add_initial_members(p_session_token, conversation, p_member_user_ids, 'member');
  return conversation;
end
$$;

create function ov_group_get_details(p_session_token text, p_conversation_id uuid) returns jsonb
language sql stable security definer set search_path = public as $$
  select ov_group_get_info(p_session_token, conversation_id) || charter from ov_group_profiles
  where conversation_id = p_conversation_id
$$;

create function ov_group_create_announcement(
  p_session_token text,
  p_conversation_id uuid,
  p_title text,
  p_content text,
  p_priority text,
  p_pinned boolean,
  p_acknowledgement_required boolean
) returns void
language sql security definer set search_path = public as $$
  insert into ov_group_announcements (
    conversation_id, author_user_id, title, content, priority, pinned, acknowledgement_required
  )
  values (
    p_conversation_id, require_manager(p_session_token, p_conversation_id), p_title, p_content,
    p_priority, p_pinned, p_acknowledgement_required
  )
$$;

create function ov_group_list_announcements(p_session_token text, p_conversation_id uuid)
returns setof ov_group_announcements
language sql security definer set search_path = public as $$
  select require_member(p_session_token, p_conversation_id);
  select * from ov_group_announcements where conversation_id = p_conversation_id
  order by pinned desc, created_at desc;
$$;

create function ov_group_create_responsibility(
  p_session_token text,
  p_conversation_id uuid,
  p_title text,
  p_description text,
  p_assigned_user_id uuid,
  p_assigned_team_name text,
  p_due_at timestamptz,
  p_priority text
) returns void
language sql security definer set search_path = public as $$
  insert into ov_group_responsibilities (
    conversation_id, author_user_id, title, description, assigned_user_id, assigned_team_name,
    due_at, priority
  )
  values (
    p_conversation_id, require_manager(p_session_token, p_conversation_id), p_title, p_description,
    p_assigned_user_id, p_assigned_team_name, p_due_at, p_priority
  )
$$;

create function ov_group_list_responsibilities(p_session_token text, p_conversation_id uuid)
returns setof ov_group_responsibilities
language sql security definer set search_path = public as $$
  select require_member(p_session_token, p_conversation_id);
  select * from ov_group_responsibilities where conversation_id = p_conversation_id
  order by due_at, created_at;
$$;
