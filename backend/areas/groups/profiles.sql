create function note_group_event(
  conversation uuid, event text, actor uuid, subject uuid default null, reason text default null
) returns void
language sql as $$
  insert into ov_group_events (conversation_id, event_type, actor_user_id, subject_user_id, reason)
  values (conversation, event, actor, coalesce(subject, actor), reason)
$$;

create function checked_group_name(group_name text) returns text
language plpgsql immutable as $$
begin
  if length(trim(group_name)) not between 2 and 80 then
    raise exception 'Group name must be between 2 and 80 characters.';
  end if;
  return trim(group_name);
end
$$;

create function checked_purpose(purpose text) returns text
language plpgsql immutable as $$
begin
  if length(purpose) > 500 then
    raise exception 'Group purpose must be 500 characters or fewer.';
  end if;
  return trim(purpose);
end
$$;

create function ov_group_list_my_conversations(p_session_token text) returns table (
  conversation_id uuid,
  group_name text,
  group_type text,
  group_image_url text,
  active_member_count int
)
language sql stable security definer set search_path = public as $$
  select conversation.id, title, profile.group_type, profile.group_image_url, (
    select count(*)::int from ov_conversation_members members
    where members.conversation_id = conversation.id and member_status = 'active'
  )
  from ov_conversation_members mine
  join ov_conversations conversation on conversation.id = mine.conversation_id
  join ov_group_profiles profile on profile.conversation_id = conversation.id
  where mine.user_id = require_session(p_session_token) and mine.member_status = 'active'
  order by conversation.updated_at desc
$$;

create function ov_group_get_info(p_session_token text, p_conversation_id uuid) returns jsonb
language sql stable security definer set search_path = public as $$
  select jsonb_build_object(
    'caller_group_role', role_in(id, require_member(p_session_token, id)),
    'group_name', title,
    'group_type', group_type,
    'purpose', purpose,
    'description', description,
    'group_image_url', group_image_url,
    'creator_display_name', display_name_of(profile.created_by_user_id),
    'created_at', profile.created_at
  )
  from ov_conversations join ov_group_profiles profile on conversation_id = id
  where id = p_conversation_id
$$;

-- An open chat follows the profile's row, and the lists of conversations the memberships.
create function touch_group(conversation uuid) returns void
language sql as $$
  select touch_memberships(conversation);
  update ov_group_profiles set updated_at = now() where conversation_id = conversation
$$;

create function ov_group_update_name(
  p_session_token text, p_conversation_id uuid, p_group_name text
) returns void
language plpgsql security definer set search_path = public as $$
declare
  me uuid := require_manager(p_session_token, p_conversation_id);
begin
  update ov_conversations set title = checked_group_name(p_group_name)
  where id = p_conversation_id;
  perform touch_group(p_conversation_id);
  perform note_group_event(p_conversation_id, 'group_renamed', me);
end
$$;

create function ov_group_update_image(
  p_session_token text, p_conversation_id uuid, p_group_image_url text
) returns void
language plpgsql security definer set search_path = public as $$
begin
  perform require_manager(p_session_token, p_conversation_id);
  update ov_group_profiles set group_image_url = p_group_image_url
  where conversation_id = p_conversation_id;
  perform touch_group(p_conversation_id);
end
$$;

create function ov_group_update_purpose(
  p_session_token text, p_conversation_id uuid, p_purpose text, p_description text
) returns void
language plpgsql security definer set search_path = public as $$
declare
  me uuid := require_manager(p_session_token, p_conversation_id);
begin
  update ov_group_profiles
  set purpose = checked_purpose(p_purpose),
    description = checked_purpose(p_description),
    updated_at = now()
  where conversation_id = p_conversation_id;
  perform note_group_event(p_conversation_id, 'purpose_changed', me);
end
$$;

create function ov_group_set_personal_preferences(
  p_session_token text, p_conversation_id uuid, p_muted boolean, p_archived boolean
) returns void
language sql security definer set search_path = public as $$
  update ov_conversation_members
  set muted = coalesce(p_muted, muted), archived = coalesce(p_archived, archived)
  where conversation_id = p_conversation_id
    and user_id = require_member(p_session_token, p_conversation_id)
$$;

create function ov_group_get_personal_preferences(p_session_token text, p_conversation_id uuid)
returns jsonb
language sql stable security definer set search_path = public as $$
  select jsonb_build_object('muted', muted, 'archived', archived)
  from ov_conversation_members
  where conversation_id = p_conversation_id
    and user_id = require_member(p_session_token, p_conversation_id)
$$;

create function ov_group_list_system_events(
  p_session_token text, p_conversation_id uuid, p_limit int
) returns table (
  event_id uuid,
  event_type text,
  actor_display_name text,
  subject_display_name text,
  created_at timestamptz
)
language sql stable security definer set search_path = public as $$
  select event.event_id, event.event_type, display_name_of(actor_user_id),
    display_name_of(subject_user_id), event.created_at
  from ov_group_events event
  join ov_conversation_members mine using (conversation_id)
  where conversation_id = p_conversation_id
    and mine.user_id = require_session(p_session_token)
    and event.created_at >= mine.joined_at
    -- Former members still read how it ended for them.
    and (
      mine.member_status = 'active'
      or event.created_at <= (
        select max(left_at) from ov_group_past_memberships past
        where past.conversation_id = p_conversation_id and past.user_id = mine.user_id
      )
    )
  order by event.created_at desc
  limit p_limit
$$;
