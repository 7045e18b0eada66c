-- Messages that a person has saved, as encrypted as they were sent.
create table saved_messages (
  owner_uid uuid not null references ov_users (id) on delete cascade,
  conversation_id text not null,
  message_id text not null,
  message jsonb not null default '{}',
  -- In milliseconds.
  saved_at bigint not null,
  updated_at timestamptz not null default now(),
  primary key (owner_uid, conversation_id, message_id)
);
