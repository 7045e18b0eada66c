-- What the conversation says of its last message. Texts are encrypted, and photos may have none: phones
-- look up what they show for both.
create function preview_of(message ov_messages) returns text
language sql immutable as $$
  select case
    when message.metadata @> '{"expired": true}' then ''
    when message.metadata @> '{"deleted": true}' then '🚫 Message deleted'
    when message.encrypted_text is null and message.body <> '' then message.body
    else 'New message'
  end
$$;

-- A message that waited for a network may be older than the last one.
create function show_last_message(conversation uuid) returns void
language sql as $$
  select lock_conversations(array[conversation]);
  update ov_conversations
  set last_message = preview_of(newest),
    last_message_at = newest.sent_at,
    last_message_type = newest.message_type,
    last_sender_user_id = newest.sender_user_id,
    -- Phones that have the message look up its new words.
    metadata = ov_conversations.metadata - 'lastEditedAt'
      || jsonb_strip_nulls(jsonb_build_object('lastEditedAt', newest.metadata -> 'editedAt')),
    updated_at = now()
  from ov_messages newest
  where ov_conversations.id = conversation
    and newest.id = (
      select id from ov_messages where conversation_id = conversation order by sent_at desc limit 1
    )
$$;

-- Updates the other members' unread counts, and the conversation's preview. The sender's other phones
-- learn of it from their own membership.
create function announce_message() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform lock_conversations(array[new.conversation_id]);
  update ov_conversation_members
  set unread_count = unread_count + (user_id <> new.sender_user_id)::int
  where conversation_id = new.conversation_id and member_status = 'active';
  perform show_last_message(new.conversation_id);
  return null;
end
$$;

create trigger announce_message after insert on ov_messages
  for each row execute function announce_message();

-- Does nothing for messages that no list shows.
create function show_changed_message(message ov_messages) returns void
language plpgsql as $$
begin
  if not exists (
    select from ov_messages
    where conversation_id = message.conversation_id and sent_at > message.sent_at
  ) then
    perform show_last_message(message.conversation_id);
    perform touch_memberships(message.conversation_id);
  end if;
end
$$;

-- After terminating a relationship people can't open its chat, so nothing there may stay unread.
create function drop_unread_of_terminated() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  update ov_conversation_members member set unread_count = 0
  from ov_conversations conversation
  where conversation.id = conversation_id
    and conversation_key = direct_key(new.actor_user_id, new.user_id)
    and member.user_id = new.actor_user_id;
  return null;
end
$$;

create trigger drop_unread_of_terminated after insert on ov_relationship_events
  for each row when (new.payload ->> 'relationshipState' = 'terminated')
  execute function drop_unread_of_terminated();
