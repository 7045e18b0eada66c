create table ov_users (
  id uuid primary key default gen_random_uuid(),
  phone text not null default '',
  email text,
  -- Strangers get to see it: a name without an end would bury the rest of their screens.
  display_name text not null default '' check (length(display_name) <= 200),
  photo_url text check (length(photo_url) <= 4000),
  role text not null default 'user',
  status text not null default 'active',
  referral_code text unique,
  referred_by text,
  metadata jsonb not null default '{}',
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

-- One form for the ways in which people write the same number: 0803…, 803…, +234 803…. Null for none.
-- A single expression, so that the database can look into it: searches ask this of each account.
create function phone_key(phone text) returns text
language sql immutable as $$
  select nullif(
    regexp_replace(
      regexp_replace(phone, '\D', '', 'g'), '^(0(?=\d{10}$)|(?=[1-9]\d{9}$))', '234'
    ),
    ''
  )
$$;

create unique index ov_users_phone_key on ov_users (phone_key(phone));

create table ov_sessions (
  id uuid primary key default gen_random_uuid(),
  token_hash bytea not null unique,
  user_id uuid not null references ov_users (id) on delete cascade,
  device_id text,
  created_at timestamptz not null default now(),
  expires_at timestamptz not null default now() + interval '30 days',
  ended_at timestamptz,
  -- A phone's key has renewed it: it serves only until the phone has taken the next one.
  is_replaced boolean not null default false
);

create index ov_sessions_device on ov_sessions (user_id, device_id, created_at);

-- Phones by the person who uses them. A revoked one keeps its row, so that it stays revoked.
create table ov_devices (
  user_id uuid not null references ov_users (id) on delete cascade,
  device_id text not null,
  context jsonb not null default '{}',
  push_token text,
  revoked_at timestamptz,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  primary key (user_id, device_id)
);

create unique index ov_devices_push_token on ov_devices (push_token);

-- Who is asking, for row rules and procedures; null for someone who isn't signed in.
create function session_user_id() returns uuid
language sql stable as $$
  select user_id_of(
    nullif(current_setting('request.headers', true), '')::json ->> 'x-orvanta-session'
  )
$$;
