-- Tables that show each kind of column, rule and link to the client library.
create table rooms (
  id int primary key,
  title text not null unique,
  tags text[] not null default '{}',
  settings jsonb not null default '{}',
  visits bigint
);

create table notes (
  id uuid primary key default gen_random_uuid(),
  room_id int not null references rooms (id),
  author_id uuid not null default session_user_id() references ov_users (id),
  place int not null default 0,
  body text not null,
  created_at timestamptz not null default now()
);

insert into storage.buckets (id, public) values ('pictures', true), ('papers', false);
