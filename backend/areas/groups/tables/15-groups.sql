-- What happened in a group, for its members to read between the messages.
create table ov_group_events (
  event_id uuid primary key default gen_random_uuid(),
  conversation_id uuid not null references ov_conversations (id) on delete cascade,
  event_type text not null,
  actor_user_id uuid not null,
  subject_user_id uuid not null,
  reason text,
  created_at timestamptz not null default now()
);

create index ov_group_events_by_time on ov_group_events (conversation_id, created_at desc);

-- Memberships that have ended. Who comes back may still read what was written in them.
create table ov_group_past_memberships (
  conversation_id uuid not null references ov_conversations (id) on delete cascade,
  user_id uuid not null references ov_users (id) on delete cascade,
  joined_at timestamptz not null,
  left_at timestamptz not null default now(),
  primary key (conversation_id, user_id, joined_at)
);
