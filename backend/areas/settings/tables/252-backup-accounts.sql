-- Where somebody's backups go, which is another account than the one in Orvanta.
create table ov_backup_accounts (
  user_id uuid primary key references ov_users on delete cascade,
  provider text not null check (provider in ('google', 'apple', 'microsoft', 'email')),
  email text check (length(email) <= 320),
  status text not null default 'pending' check (status in ('pending', 'connected'))
);
