-- The latest code that was sent to prove an e-mail address for backups.
create table ov_backup_email_codes (
  user_id uuid primary key references ov_users on delete cascade,
  id uuid not null default gen_random_uuid(),
  email text not null,
  digest bytea not null,
  attempts int not null default 0,
  sent_at timestamptz not null default now(),
  -- How many were sent since the first of the last hour.
  sent int not null default 1,
  first_sent_at timestamptz not null default now()
);

-- What people keep at Google and Microsoft, whose place this server takes.
insert into storage.buckets (id) values ('clouds');
