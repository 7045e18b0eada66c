-- The maker's staff and their standing.
create table commander_users (
  uid text primary key,
  command_center_enabled boolean,
  commander_enabled boolean,
  commander_level text,
  admin_status text,
  commander_status text,
  admin_roles jsonb,
  commander_roles jsonb,
  created_as text,
  promoted_by_uid text,
  promoted_by_name text,
  max_super_commanders int,
  metadata jsonb not null default '{}',
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);
