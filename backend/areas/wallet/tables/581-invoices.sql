-- What clients owe tailoring businesses. Amounts are in naira.
create table cofra_receivables (
  id uuid primary key default gen_random_uuid(),
  cofra_reference text not null unique,
  -- One for each invoice: a business that misses an answer asks again with a new reference.
  invoice_id text not null unique,
  status text not null default 'created' check (
    status in ('created', 'sent_awaiting_payment', 'paid_funds_governed', 'cancelled')
  ),
  financial_status text not null default 'awaiting_payment',
  payment_status text not null default 'proforma_unpaid',
  client_uid text not null,
  client_name text,
  tailor_uid text not null,
  tailor_name text,
  proforma_no text,
  title text,
  order_id text not null,
  -- For a garment of the market. Its price is the labour then.
  market_agreement_id text,
  currency text not null default 'NGN',
  labour_amount numeric(14, 2) not null default 0,
  fabric_cost numeric(14, 2) not null default 0,
  vat_amount numeric(14, 2) not null default 0,
  vantic_amount numeric(14, 2) not null default 0,
  fgc_amount numeric(14, 2) not null default 0,
  delivery_fee numeric(14, 2) not null default 0,
  dgc_amount numeric(14, 2) not null default 0,
  total numeric(14, 2) not null default 0,
  paid_amount numeric(14, 2) not null default 0,
  balance numeric(14, 2) not null default 0,
  -- As the business has sent it. Nothing here is relied on.
  payload jsonb not null default '{}',
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create index cofra_receivables_client on cofra_receivables (client_uid, created_at desc);
create index cofra_receivables_order on cofra_receivables (order_id);

-- The same for the client's list in the tailoring workspace.
create table cofra_requests (
  id text primary key,
  uid text,
  client_uid text,
  tailor_uid text,
  tailor_name text,
  request_no text,
  pi_no text,
  pi_id text,
  order_id text,
  cofra_receivable_id text,
  cofra_reference text,
  master_ref text,
  currency text,
  amount numeric default 0,
  paid_amount numeric default 0,
  balance numeric default 0,
  status text default 'pending',
  payment_status text default 'pending',
  source text,
  metadata jsonb default '{}',
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create index cofra_requests_client on cofra_requests (client_uid, created_at desc);
create index cofra_requests_receivable on cofra_requests (cofra_receivable_id);

create table brovik_cofra_payments (
  id text primary key,
  tailor_uid text not null,
  amount numeric(14, 2) not null,
  order_id text,
  pi_id text,
  pi_no text,
  master_ref text,
  receivable_id text not null unique,
  -- Empty: an order knows a payment by its id.
  intent_id text,
  payment jsonb,
  created_at timestamptz not null default now()
);

create index brovik_cofra_payments_tailor on brovik_cofra_payments (tailor_uid, created_at desc);

create table cofra_payment_receipts (
  id uuid primary key default gen_random_uuid(),
  -- Who has paid.
  uid text not null,
  reference text not null unique,
  amount numeric(14, 2) not null,
  currency text not null,
  provider text not null default 'Cofra',
  status text not null default 'completed',
  metadata jsonb not null default '{}',
  paid_at timestamptz not null default now(),
  credited_at timestamptz not null default now(),
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create index cofra_payment_receipts_payer on cofra_payment_receipts (uid, created_at desc);
create index cofra_payment_receipts_metadata on cofra_payment_receipts using gin (metadata);

create table brovik_official_invoices (
  id text primary key,
  job_ref text,
  invoice_no text,
  source text,
  source_type text,
  source_reference text,
  proforma_invoice_id text,
  proforma_no text,
  cofra_receivable_id text,
  master_ref text,
  order_id text,
  client_uid text,
  tailor_uid text,
  client_name text default '',
  tailor_name text default '',
  currency text default 'NGN',
  subtotal numeric default 0,
  vat_pct numeric default 0,
  vat_amount numeric default 0,
  gross_amount numeric default 0,
  total numeric default 0,
  paid_amount numeric default 0,
  balance numeric default 0,
  orvanta_service_charge_enabled boolean default false,
  orvanta_service_charge_pct numeric default 0,
  orvanta_service_charge_amount numeric default 0,
  fgc_enabled boolean default false,
  fgc_percent numeric default 0,
  fgc_amount numeric default 0,
  fgc_basis text,
  fgc_payer text,
  fgc_charge_code text,
  transaction_origin text,
  service_charge_eligibility text,
  status text,
  payment_status text,
  financial_status text,
  withdrawal_status text,
  approval_state text,
  policy_snapshot jsonb,
  generated_at timestamptz not null default now(),
  payload jsonb default '{}',
  updated_at timestamptz not null default now()
);

create index brovik_official_invoices_tailor on brovik_official_invoices (tailor_uid, updated_at desc);
create index brovik_official_invoices_client on brovik_official_invoices (client_uid, updated_at desc);

-- What of a payment belongs to the business, and how much of it the business has.
create table cofra_brovik_releases (
  id uuid primary key default gen_random_uuid(),
  receivable_id uuid not null unique references cofra_receivables (id),
  cofra_reference text not null,
  tailor_uid text not null,
  pi_reference text,
  job_reference text,
  total_tailor_amount numeric(14, 2) not null,
  -- What the business can ask for before the client has the order.
  initial_access_amount numeric(14, 2) not null,
  approved_wallet_amount numeric(14, 2) not null default 0,
  cc_governance_status text,
  wallet_transfer_state text not null default 'held',
  metadata jsonb not null default '{}',
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create index cofra_brovik_releases_tailor on cofra_brovik_releases (tailor_uid, created_at desc);
