create table kelbo_businesses (
  id uuid primary key default gen_random_uuid(),
  -- Null for the sample businesses.
  owner_user_id uuid references ov_users (id) on delete cascade,
  legal_name text not null check (legal_name <> ''),
  trading_name text not null default '',
  category text not null default '',
  description text not null default '',
  country_code text not null default 'NG' check (country_code ~ '^[A-Z]{2}$'),
  registration_number text not null default '',
  verification_level text not null default 'pending' check (
    verification_level in (
      'pending', 'identity-verified', 'business-verified', 'enhanced-verified', 'suspended', 'revoked'
    )
  ),
  -- What the office has decided last.
  decision text check (
    decision in ('approved', 'pending', 'appeal', 'rejected', 'suspended', 'revoked')
  ),
  decided_at timestamptz,
  -- Of ISO 4217. Without one, the business can't quote prices.
  finance_currency text default 'NGN',
  created_at timestamptz not null default now()
);

create index kelbo_businesses_owner on kelbo_businesses (owner_user_id);

create table kelbo_representatives (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references kelbo_businesses (id) on delete cascade,
  user_id uuid not null references ov_users (id) on delete cascade,
  role_title text not null default 'Representative',
  status text not null default 'active' check (status in ('active', 'ended')),
  -- What they may do for the business: see `kelboPermissions`.
  actions text[] not null default '{}',
  -- Whether they see what lies in the general queue.
  is_in_general_queue boolean not null default true,
  unique (business_id, user_id)
);

create index kelbo_representatives_user on kelbo_representatives (user_id);

create table kelbo_opportunities (
  id uuid primary key default gen_random_uuid(),
  title text not null,
  category text not null default '',
  status text not null default 'open' check (status in ('open', 'closed')),
  description text not null default '',
  created_at timestamptz not null default now()
);

-- A party is who stands on one side of a record: "personal:<user>", "professional:<user>" or
-- "business:<business>".
create table kelbo_relationships (
  id uuid primary key default gen_random_uuid(),
  party text not null,
  business_id uuid not null references kelbo_businesses (id) on delete cascade,
  relationship_type text not null,
  status text not null default 'active',
  created_at timestamptz not null default now(),
  unique (party, business_id, relationship_type)
);

create table kelbo_work (
  id uuid primary key default gen_random_uuid(),
  buyer text not null,
  provider text not null,
  title text not null,
  status text not null default 'open',
  payment_status text not null default '',
  description text not null default '',
  created_at timestamptz not null default now()
);

create index kelbo_work_buyer on kelbo_work (buyer);
create index kelbo_work_provider on kelbo_work (provider);

create table kelbo_professional_profiles (
  user_id uuid primary key references ov_users (id) on delete cascade,
  individual_registered_at timestamptz,
  professional_declared_at timestamptz,
  professions text[] not null default '{}'
);
