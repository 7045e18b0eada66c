create table ov_group_announcements (
  id uuid primary key default gen_random_uuid(),
  conversation_id uuid not null references ov_conversations (id) on delete cascade,
  author_user_id uuid not null,
  title text not null,
  content text not null,
  priority text not null,
  pinned boolean not null,
  acknowledgement_required boolean not null,
  created_at timestamptz not null default now()
);

create table ov_group_responsibilities (
  id uuid primary key default gen_random_uuid(),
  conversation_id uuid not null references ov_conversations (id) on delete cascade,
  author_user_id uuid not null,
  title text not null,
  description text not null,
  assigned_user_id uuid,
  assigned_team_name text,
  due_at timestamptz,
  priority text not null,
  created_at timestamptz not null default now()
);
