create function ov_group_mark_message_delivered(
  p_session_token text, p_message_id uuid, p_delivered_at timestamptz
) returns void
language sql security definer set search_path = public as $$
  update ov_message_receipts set delivered_at = now()
  where message_id = p_message_id
    and user_id = require_session(p_session_token)
    and delivered_at is null
$$;

-- Marks messages as read, up to the given one or all. Authors see the times, and phones' clocks differ:
-- the server's counts.
create function read_group_messages(conversation uuid, reader uuid, last_message uuid) returns void
language sql as $$
  update ov_message_receipts receipt
  set read_at = now(), delivered_at = coalesce(receipt.delivered_at, now())
  from ov_messages message
  where message.id = message_id
    and receipt.conversation_id = conversation
    and user_id = reader
    and receipt.read_at is null
    and message.sent_at <= coalesce(
      (select sent_at from ov_messages where id = last_message), 'infinity'
    );
  -- Whoever writes at this moment counts their message after this.
  select from ov_conversation_members
  where conversation_id = conversation and user_id = reader for update;
  update ov_conversation_members member
  set unread_count = unread, last_read_message_id = last_message, last_read_at = now()
  from (
    select count(*)::int as unread from ov_message_receipts
    where conversation_id = conversation and user_id = reader and read_at is null
  ) waiting
  where conversation_id = conversation and user_id = reader and unread_count <> unread;
$$;

create function ov_group_mark_conversation_read(
  p_session_token text, p_conversation_id uuid, p_last_message_id text, p_read_at timestamptz
) returns void
language sql security definer set search_path = public as $$
  select read_group_messages(
    p_conversation_id,
    require_member(p_session_token, p_conversation_id),
    as_uuid(p_last_message_id)
  )
$$;

-- The server forgets who has read a message after a year.
create function has_receipts(message ov_messages) returns boolean
language sql stable as $$ select message.created_at > now() - interval '1 year' $$;

create function ov_group_message_info(p_session_token text, p_message_id uuid) returns table (
  message_id uuid,
  recipient_user_id uuid,
  recipient_display_name text,
  recipient_photo_url text,
  delivered_at timestamptz,
  read_at timestamptz
)
language sql stable security definer set search_path = public as $$
  select message.id, person.id, person.display_name, person.photo_url, receipt.delivered_at,
    receipt.read_at
  from ov_messages message
  join ov_message_receipts receipt on receipt.message_id = message.id
  join ov_users person on person.id = receipt.user_id
  where message.id = p_message_id
    and has_receipts(message)
    and sender_user_id = require_member(p_session_token, message.conversation_id)
  order by receipt.read_at, receipt.delivered_at, person.display_name
$$;

-- A message counts as delivered or read once it is so for all current members. Of old ones, only those
-- receipts are left that are still open.
create function ov_group_list_receipt_summary(
  p_session_token text, p_conversation_id uuid, p_limit int
) returns table (message_id uuid, aggregate_status text)
language sql security definer set search_path = public as $$
  select require_member(p_session_token, p_conversation_id);
  select message.id, case
    when bool_and(receipt.read_at is not null) or bool_and(is_old and receipt.message_id is null)
      then 'read'
    when bool_and(receipt.delivered_at is not null) then 'delivered'
    else 'sent'
  end
  from (
    select id, not has_receipts(ov_messages) as is_old from ov_messages
    where conversation_id = p_conversation_id and sender_user_id = user_id_of(p_session_token)
    order by sent_at desc limit p_limit
  ) message
  left join ov_message_receipts receipt
    on receipt.message_id = message.id and user_id = any (members_of(p_conversation_id))
  group by message.id;
$$;
