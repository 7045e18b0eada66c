-- Which messages phones have to forget, also those that were offline at the time.
create table ov_deleted_messages (
  message_id uuid primary key references ov_messages (id) on delete cascade,
  conversation_id uuid not null references ov_conversations (id) on delete cascade,
  deleted_at timestamptz not null default clock_timestamp()
);

create index ov_deleted_messages_by_time on ov_deleted_messages (conversation_id, deleted_at);
