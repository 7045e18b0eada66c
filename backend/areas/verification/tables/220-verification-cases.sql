create table ov_verification_cases (
  id uuid primary key default gen_random_uuid(),
  -- Each person has one: the office may open it again, whatever it decided before.
  user_id uuid not null unique references ov_users (id) on delete cascade,
  case_number text not null unique default 'HV-' || upper(encode(gen_random_bytes(4), 'hex')),
  status text not null default 'draft',
  -- Temporary access, for as long as the case is reviewed.
  access_granted_at timestamptz,
  access_ends_at timestamptz,
  -- All that the person has said and shown, encrypted.
  evidence bytea not null,
  created_at timestamptz not null default now()
);

-- The files, encrypted too. Without a policy nobody but the server reaches them.
insert into storage.buckets (id) values ('ov-hv-evidence');
