-- Which messages have other words by now, for phones that were offline at the time.
create table ov_edited_messages (
  message_id uuid primary key references ov_messages (id) on delete cascade,
  conversation_id uuid not null references ov_conversations (id) on delete cascade,
  edited_at timestamptz not null default clock_timestamp()
);

create index ov_edited_messages_by_time on ov_edited_messages (conversation_id, edited_at);

insert into ov_edited_messages (message_id, conversation_id)
select id, conversation_id from ov_messages where metadata ? 'editedAt';
