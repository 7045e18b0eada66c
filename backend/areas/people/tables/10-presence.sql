create table ov_presence (
  user_id uuid primary key references ov_users (id) on delete cascade,
  status text not null default 'offline',
  call_status text not null default '',
  last_seen_at timestamptz,
  updated_at timestamptz not null default now()
);
