-- Money in naira. Neither table refers to the accounts: what was paid must stay accountable after
-- somebody has deleted theirs.
create table cofra_wallets (
  user_id uuid primary key,
  balance numeric(14, 2) not null default 0 check (balance >= 0),
  -- Taken out of the balance for withdrawals that are neither settled nor rejected yet.
  reserved numeric(14, 2) not null default 0 check (reserved >= 0)
);

create table cofra_payout_requests (
  id uuid primary key default gen_random_uuid(),
  uid uuid not null references cofra_wallets (user_id),
  -- Including the fee.
  amount numeric(14, 2) not null check (amount > 0),
  currency text not null default 'NGN',
  status text not null default 'pending' check (
    status in (
      'pending', 'simulation_pending', 'approved', 'rejected', 'held', 'settled', 'failed'
    )
  ),
  bank_account_id text,
  reason text,
  -- The fee, what the person receives, and what the staff have noted.
  metadata jsonb not null default '{}',
  requested_at timestamptz not null default now(),
  approved_at timestamptz,
  settled_at timestamptz,
  rejected_at timestamptz,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create index cofra_payout_requests_status on cofra_payout_requests (status, requested_at desc);
