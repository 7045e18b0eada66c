create table cofra_fundings (
  reference text primary key default 'COFRA-' || upper(encode(gen_random_bytes(10), 'hex')),
  -- Without a link to the account: the provider may report the payment after its deletion.
  user_id uuid not null,
  -- In kobo: what was asked for, and then what the provider has got.
  amount bigint not null check (amount > 0),
  status text not null default 'open' check (status in ('open', 'failed', 'paid')),
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create index cofra_fundings_unpaid on cofra_fundings (created_at) where status <> 'paid';

-- The records of the payment provider that the local server plays. Nothing else reads them.
create table played_payments (
  reference text primary key,
  amount bigint not null,
  status text not null
);
