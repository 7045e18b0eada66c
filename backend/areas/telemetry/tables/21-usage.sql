-- How long and where people use the app.
create table ov_usage_sessions (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references ov_users (id) on delete cascade,
  network jsonb not null,
  opened_at timestamptz not null default now(),
  seen_at timestamptz not null default now(),
  closed_at timestamptz,
  close_reason text
);

create table ov_usage_areas (
  usage_session_id uuid not null references ov_usage_sessions (id) on delete cascade,
  area text not null
    check (area in ('CF', 'BM', 'Messages', 'Calls', 'Settings', 'Contacts', 'Kelbo', 'Home')),
  entered_at timestamptz not null default now()
);

-- Errors as phones report them.
create table ov_diagnostic_events (
  id bigint generated always as identity primary key,
  user_id uuid not null references ov_users (id) on delete cascade,
  event jsonb not null,
  received_at timestamptz not null default now()
);
