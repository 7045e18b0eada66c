create table kelbo_registrations (
  -- Made by the phone.
  id uuid primary key,
  owner_user_id uuid not null references ov_users (id) on delete cascade,
  -- Since it was submitted for the first time.
  business_id uuid unique references kelbo_businesses (id) on delete cascade,
  -- False where it only holds what new rules ask of a business that was registered without one.
  is_listed boolean not null default true,
  revision integer not null default 1,
  current_section integer not null default 0 check (current_section between 0 and 7),
  form_data jsonb not null default '{}',
  review_status text check (
    review_status in ('submitted', 'held', 'corrections_requested', 'review_cleared', 'rejected')
  ),
  -- How often it was submitted.
  review_version integer not null default 0,
  review_reason text not null default '',
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create index kelbo_registrations_owner on kelbo_registrations (owner_user_id, created_at desc);

-- The files lie encrypted in the storage, under the id.
create table kelbo_registration_evidence (
  id uuid primary key default gen_random_uuid(),
  registration_id uuid not null references kelbo_registrations (id) on delete cascade,
  slot text not null,
  original_name text not null,
  mime_type text not null,
  byte_size integer not null,
  created_at timestamptz not null default now()
);

create index kelbo_registration_evidence_of
  on kelbo_registration_evidence (registration_id, created_at);

create table kelbo_passports (
  business_id uuid primary key references kelbo_businesses (id) on delete cascade,
  issued_at timestamptz not null default now(),
  profile_visibility text not null default 'public',
  capabilities text[] not null default '{}',
  service_areas text[] not null default '{}'
);

create table kelbo_branches (
  id uuid primary key,
  business_id uuid not null references kelbo_businesses (id) on delete cascade,
  name text not null,
  address text not null,
  country_code text not null check (country_code ~ '^[A-Z]{2}$'),
  status text not null default 'active',
  created_at timestamptz not null default now()
);

create index kelbo_branches_business on kelbo_branches (business_id, created_at);

create table kelbo_policies (
  version integer generated always as identity primary key,
  title text not null,
  summary text not null default '',
  -- As the app gets them.
  requirements jsonb not null,
  published_at timestamptz not null default now()
);

-- What a new rule asks of one business.
create table kelbo_policy_updates (
  id uuid primary key default gen_random_uuid(),
  policy_version integer not null references kelbo_policies (version) on delete cascade,
  business_id uuid not null references kelbo_businesses (id) on delete cascade,
  draft_id uuid not null references kelbo_registrations (id) on delete cascade,
  status text not null default 'required' check (
    status in ('required', 'in_progress', 'submitted', 'changes_requested', 'accepted', 'superseded')
  ),
  revision integer not null default 0,
  answers jsonb not null default '{}',
  request_message text not null default '',
  decision_reason text not null default '',
  submitted_at timestamptz,
  unique (business_id, policy_version)
);
