-- What a person's phones have in common: the state of the one that saved last.
create table ov_state_mappings (
  user_id uuid primary key references ov_users (id) on delete cascade,
  device_id text not null,
  package jsonb not null,
  mapping_version integer not null,
  saved_at timestamptz not null default clock_timestamp()
);
