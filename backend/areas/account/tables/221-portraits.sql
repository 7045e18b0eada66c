create table quorel_portraits (
  portrait_id uuid primary key default gen_random_uuid(),
  user_id uuid not null references ov_users (id) on delete cascade,
  storage_path text not null unique,
  content_type text not null,
  status text not null default 'pending',
  review_reason text,
  created_at timestamptz not null default now()
);

create index quorel_portraits_user on quorel_portraits (user_id, created_at desc);

insert into storage.buckets (id) values ('quorel-pending');
