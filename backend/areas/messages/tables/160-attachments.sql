-- What is known of a message's file, beside what the message says.
create table ov_attachments (
  id uuid primary key default gen_random_uuid(),
  message_id uuid not null references ov_messages (id) on delete cascade,
  storage_path text not null,
  storage_bucket text not null default 'chat-media',
  original_name text,
  mime_type text,
  size_bytes bigint,
  created_at timestamptz not null default now()
);

create index ov_attachments_message on ov_attachments (message_id);
