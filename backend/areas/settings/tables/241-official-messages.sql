-- From the office to one person. With a role, it offers that post on the staff.
create table official_messages (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references ov_users (id) on delete cascade,
  title text not null,
  body text not null,
  role text,
  accepted boolean,
  created_at timestamptz not null default now()
);

create index official_messages_user on official_messages (user_id, created_at desc);
