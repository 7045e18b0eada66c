-- How far a group message has come with each of those who were members when it was sent.
create table ov_message_receipts (
  message_id uuid not null references ov_messages (id) on delete cascade,
  user_id uuid not null references ov_users (id) on delete cascade,
  conversation_id uuid not null,
  delivered_at timestamptz,
  read_at timestamptz,
  primary key (message_id, user_id)
);

create index ov_message_receipts_unread on ov_message_receipts (conversation_id, user_id)
  where read_at is null;
