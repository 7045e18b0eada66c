create function message_rank(status text) returns int
language sql immutable as $$
  select coalesce(array_position(array['sent', 'delivered', 'read'], status), 0)
$$;

-- Called by the receiver's phone. The status never goes back.
create function orvanta_update_message_status(
  p_message_id uuid,
  p_requested_status text,
  p_delivered_at timestamptz default null,
  p_read_at timestamptz default null
) returns void
language plpgsql security definer set search_path = public as $$
declare
  me uuid := session_user_id();
  message ov_messages;
begin
  -- Locked, as "delivered" and "read" may come at the same time.
  select * into message from ov_messages where id = p_message_id and receiver_user_id = me
  for no key update;
  if message.id is null or p_requested_status not in ('delivered', 'read') then
    raise exception 'Only the receiver can mark a message as delivered or read.'
      using errcode = '42501';
  end if;
  if message_rank(p_requested_status) <= message_rank(message.status) then
    return;
  end if;
  update ov_messages
  set status = p_requested_status,
    delivered_at = coalesce(delivered_at, p_delivered_at, p_read_at, now()),
    read_at = case when p_requested_status = 'read' then coalesce(p_read_at, now()) end
  where id = p_message_id;
  if p_requested_status = 'read' then
    update ov_conversation_members
    set unread_count = greatest(unread_count - 1, 0),
      last_read_message_id = p_message_id,
      last_read_at = coalesce(p_read_at, now())
    where conversation_id = message.conversation_id and user_id = me;
  end if;
end
$$;

-- Up to the last message that the reader's phone had, or all. What waited may have an earlier time of
-- sending, so the time of arrival counts.
create function orvanta_mark_conversation_messages_read(
  p_conversation_id uuid,
  p_reader_user_id uuid,
  p_read_at timestamptz default now(),
  p_last_message_id uuid default null
) returns void
language plpgsql security definer set search_path = public as $$
declare
  last_arrival timestamptz := coalesce(
    (select created_at from ov_messages where id = p_last_message_id), 'infinity'
  );
begin
  if p_reader_user_id is distinct from session_user_id() then
    raise exception 'You can mark only your own messages as read.' using errcode = '42501';
  end if;
  update ov_messages
  set status = 'read', delivered_at = coalesce(delivered_at, p_read_at), read_at = p_read_at
  where conversation_id = p_conversation_id
    and receiver_user_id = p_reader_user_id
    and status <> 'read'
    and created_at <= last_arrival;
  -- Whoever writes at this moment counts their message after this.
  perform from ov_conversation_members
  where conversation_id = p_conversation_id and user_id = p_reader_user_id for update;
  update ov_conversation_members member
  set unread_count = unread, last_read_message_id = p_last_message_id, last_read_at = p_read_at
  from (
    select count(*)::int as unread from ov_messages
    where conversation_id = p_conversation_id
      and receiver_user_id = p_reader_user_id
      and status <> 'read'
  ) waiting
  where conversation_id = p_conversation_id and user_id = p_reader_user_id
    and unread_count <> unread;
  -- Groups have no single receiver.
  if exists (select from ov_group_profiles where conversation_id = p_conversation_id) then
    perform read_group_messages(p_conversation_id, p_reader_user_id, p_last_message_id);
  end if;
end
$$;
