create function note_membership_change() returns trigger
language plpgsql as $$
begin
  new.changed_at := now();
  return new;
end
$$;

create trigger note_membership_change before update on ov_conversation_members
  for each row execute function note_membership_change();

-- The last message of a conversation, if it is unread and short: the list of conversations shows its words.
create function last_unread(conversation ov_conversations, member ov_conversation_members)
returns jsonb
language sql stable as $$
  select jsonb_strip_nulls(to_jsonb(message))
  from ov_messages message
  where conversation_id = conversation.id
    and member.unread_count > 0
    and sent_at = conversation.last_message_at
    and (group_id is null or sent_at >= member.joined_at)
    and encrypted_text is not null
    and length(concat(encrypted_text, message.metadata)) < 4000
  limit 1
$$;

-- How many conversations the caller has, and those that have changed since a time: in themselves, or
-- in the caller's unread count and settings.
create function ov_list_conversation_changes(p_since timestamptz) returns jsonb
language sql security definer set search_path = public as $$
  select jsonb_build_object(
    'count', count(*),
    'conversations', coalesce(
      jsonb_agg(
        to_jsonb(conversation) || jsonb_build_object(
          'changed_at', times.latest,
          'unread_count', unread_count,
          'joined_at', joined_at,
          'muted', coalesce(settings.muted, member.muted),
          'archived', coalesce(settings.archived, member.archived),
          'group_type', group_type,
          'group_image_url', group_image_url,
          'last_unread', last_unread(conversation, member)
        )
      -- A transaction may have taken a moment to get here.
      ) filter (where times.latest > p_since - interval '5 seconds'),
      '[]'
    )
  )
  from ov_conversation_members member
  join ov_conversations conversation on conversation.id = member.conversation_id
  left join ov_group_profiles profile on profile.conversation_id = conversation.id
  left join ov_chat_settings settings
    on owner_uid = user_id
      and contact_uid::text = counterpart_in(conversation_key, user_id)
  cross join lateral greatest(
    changed_at, conversation.updated_at, profile.updated_at, settings.updated_at
  ) times (latest)
  where user_id = session_user_id() and member_status = 'active'
$$;
