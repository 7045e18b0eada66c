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

revoke all on sign_in_verifications, sign_in_keys, sign_in_recoveries from anon, authenticated;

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

-- Asked by the row rules of the table itself, so it has to see past them.
create function may_appoint_staff(person uuid) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (
    select from commander_users
    where uid = person::text
      and commander_status = 'approved'
      and (commander_roles ? 'super_commander' or admin_roles ? 'super_admin')
  )
$$;

alter table commander_users enable row level security;

create policy "staff see themselves, and their chiefs see all" on commander_users
  for select using (
    uid = (select session_user_id())::text or (select may_appoint_staff(session_user_id()))
  );

create policy "chiefs appoint" on commander_users
  for all using ((select may_appoint_staff(session_user_id())));
