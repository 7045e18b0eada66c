-- Discussions of a group without some of its members, who learn nothing of them: neither table is
-- told to listeners. Their keys are kept with those of the conversations.
create table ov_seclusions (
  id uuid primary key default gen_random_uuid(),
  conversation_id uuid not null references ov_conversations (id) on delete cascade,
  title text not null,
  purpose text,
  status text not null default 'active',
  created_by_user_id uuid not null,
  created_at timestamptz not null default now()
);

create table ov_seclusion_participants (
  seclusion_id uuid not null references ov_seclusions (id) on delete cascade,
  user_id uuid not null references ov_users (id) on delete cascade,
  delivered_at timestamptz,
  read_at timestamptz,
  primary key (seclusion_id, user_id)
);

create table ov_seclusion_messages (
  id uuid primary key default gen_random_uuid(),
  seclusion_id uuid not null references ov_seclusions (id) on delete cascade,
  sender_user_id uuid not null,
  client_message_id text not null,
  message_type text not null,
  encrypted_text text not null,
  key_version int not null,
  reply_to_message_id text,
  metadata jsonb not null,
  sent_at timestamptz not null default now(),
  unique (seclusion_id, sender_user_id, client_message_id)
);

create index ov_seclusions_conversation on ov_seclusions (conversation_id);

create index ov_seclusion_messages_by_time on ov_seclusion_messages (seclusion_id, sent_at desc);
