-- What trying garments on costs, and what was paid for it. Only the server writes here.
create table tryon_services (
  key text primary key,
  -- For one look, in naira.
  total_amount numeric(14, 2) not null,
  currency text not null default 'NGN',
  billable boolean not null default true
);

insert into tryon_services (key, total_amount) values ('tamsel2m', 500);

-- In whole credits: one pays for one look.
create table tryon_credit_accounts (
  id text primary key,
  uid text not null,
  balance integer not null default 0 check (balance >= 0),
  currency text not null default 'TRYON_CREDIT',
  status text not null default 'active',
  source text not null default 'tryon_foundation',
  last_consumed_at timestamptz,
  last_refund_at timestamptz,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create table tryon_credit_events (
  id bigint generated always as identity primary key,
  uid text not null,
  type text not null,
  previous_balance integer not null,
  new_balance integer not null,
  details jsonb not null default '{}',
  created_at timestamptz not null default now()
);

create table orvanta_revenue_ledger (
  id bigint generated always as identity primary key,
  uid text not null,
  module text not null default 'brovik_manager',
  category text not null,
  amount numeric(14, 2) not null default 0,
  currency text not null default 'NGN',
  source_type text not null default 'manual',
  source_reference text not null default '',
  status text not null default 'pending',
  metadata jsonb not null default '{}',
  created_at timestamptz not null default now()
);

create table tamsel_render_jobs (
  id uuid primary key,
  uid text not null,
  service text not null references tryon_services (key),
  status text not null default 'queued' check (
    status in ('queued', 'analysing', 'completed', 'failed')
  ),
  prompt text not null default '',
  -- What the look costs, in naira, and how many credits have paid for it.
  amount numeric(14, 2) not null,
  currency text not null,
  credits_used integer not null default 0,
  generated_image text,
  error text,
  analysis_started_at timestamptz,
  render_completed_at timestamptz,
  failed_at timestamptz,
  created_at timestamptz not null default now()
);

-- Of looks that were paid for.
create table cofra_settlements (
  id bigint generated always as identity primary key,
  uid text not null,
  render_job_id uuid not null unique references tamsel_render_jobs (id),
  module text not null default 'brovik_manager',
  service text not null,
  settlement_type text not null default 'tryon_render',
  amount numeric(14, 2) not null,
  currency text not null,
  status text not null default 'pending',
  created_at timestamptz not null default now()
);

create table cofra_escrow (
  id bigint generated always as identity primary key,
  uid text not null,
  render_job_id uuid not null unique references tamsel_render_jobs (id),
  settlement_id bigint not null references cofra_settlements (id),
  module text not null default 'brovik_manager',
  service text not null,
  escrow_type text not null default 'tryon_render',
  amount numeric(14, 2) not null,
  currency text not null,
  status text not null default 'held',
  held_at timestamptz not null default now()
);

-- Nobody would find a design without an owner.
delete from brovik_tamsel_designs where owner_uid = '';
alter table brovik_tamsel_designs add check (owner_uid <> '');

-- Each person has a folder. Public, as all pictures that the app shows: their names can't be guessed.
insert into storage.buckets (id, public) values ('brovik-looks', true);
