-- What phones have recorded about a call that went wrong.
create table ov_call_reports (
  id text not null,
  user_id uuid not null default session_user_id() references ov_users (id) on delete cascade,
  note text,
  events jsonb not null default '[]',
  created_at timestamptz not null default now(),
  primary key (user_id, id)
);
