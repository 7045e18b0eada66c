create table cofra_pins (
  user_id uuid primary key references ov_users (id) on delete cascade,
  hash text not null,
  wrong_tries int not null default 0,
  locked_until timestamptz,
  set_at timestamptz not null default now()
);

-- What somebody has confirmed with their PIN and not done yet.
create table cofra_permits (
  user_id uuid not null references ov_users (id) on delete cascade,
  reference text not null,
  -- In kobo, as it was shown.
  amount bigint not null,
  expires_at timestamptz not null default now() + interval '2 minutes',
  primary key (user_id, reference)
);

create table cofra_bank_accounts (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references ov_users (id) on delete cascade,
  bank text not null,
  number text not null,
  -- As the bank says.
  holder text not null,
  is_matched boolean not null,
  is_approved boolean not null default false,
  checked_at timestamptz not null default now(),
  unique (user_id, bank, number)
);

create table cofra_settings (
  is_only boolean primary key default true check (is_only),
  -- In kobo.
  withdrawal_fee bigint not null default 5000 check (withdrawal_fee >= 0)
);

insert into cofra_settings default values;
