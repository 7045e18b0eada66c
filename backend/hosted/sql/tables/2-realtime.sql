create schema realtime;

create table realtime.changes (
  position bigserial primary key,
  committed_at timestamptz not null default clock_timestamp(),
  schema_name text not null,
  table_name text not null,
  operation text not null,
  new_row jsonb,
  old_row jsonb
);
