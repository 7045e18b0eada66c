-- A phone number on its way to being proven. Whoever knows the id goes on with it, so it is random,
-- lives shortly, and never leaves the phone that asked for it.
create table sign_in_verifications (
  id uuid primary key default gen_random_uuid(),
  purpose text not null check (purpose in ('sign_in', 'number_change', 'key_upgrade')),
  phone text not null,
  -- The number to call. Each open attempt of a phone has one of its own: a call proves only that one.
  target text not null,
  -- Set where the account is known before the number is: its owner asked while signed in.
  user_id uuid references ov_users (id) on delete cascade,
  -- What the person may send as a text instead of calling.
  challenge text,
  awaited_until timestamptz not null default now() + interval '1 minute',
  confirmed_at timestamptz,
  failed_at timestamptz,
  code text not null default '',
  attempts int not null default 0,
  proven_at timestamptz,
  -- The key that was shown last and counts once the person goes on with it.
  issued_key_digest bytea,
  issuance_hash bytea,
  created_at timestamptz not null default now(),
  expires_at timestamptz not null default now() + interval '15 minutes'
);

create index sign_in_verifications_phone on sign_in_verifications (phone_key(phone), created_at);

-- The account keys. Nobody can read one back: a lost key is replaced.
create table sign_in_keys (
  user_id uuid primary key references ov_users (id) on delete cascade,
  digest bytea not null unique,
  attempts int not null default 0,
  tried_at timestamptz not null default now(),
  must_recover boolean not null default false,
  created_at timestamptz not null default now()
);

create table sign_in_recoveries (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references ov_users (id) on delete cascade,
  device_id text not null,
  status text not null check (status in ('in_review', 'approved', 'issued', 'done')),
  key_digest bytea,
  issuance_hash bytea,
  created_at timestamptz not null default now(),
  unique (user_id, device_id)
);
