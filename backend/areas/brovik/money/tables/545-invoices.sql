-- Proforma invoices. The whole invoice is in the metadata, and again in the columns.
create table brovik_invoices (
  id text primary key,
  order_id text,
  order_serial_no text,
  job_ref text,
  serial_no text,
  tailor_uid text,
  tailor_name text,
  tailor_phone text,
  client_uid text,
  client_name text,
  client_phone text,
  document_type text default 'proforma',
  lifecycle_status text default 'created',
  delivery_status text default 'draft',
  client_visible boolean default false,
  sent_in_app_at timestamptz,
  items jsonb default '[]',
  subtotal numeric default 0,
  labour_amount numeric default 0,
  fabric_cost numeric default 0,
  vat_pct numeric default 0,
  vat_amount numeric default 0,
  total numeric default 0,
  deposit_paid numeric default 0,
  balance numeric default 0,
  currency text,
  gross_amount numeric default 0,
  orvanta_service_charge_enabled boolean default false,
  orvanta_service_charge_pct numeric default 0,
  orvanta_service_charge_amount numeric default 0,
  payment_lock text,
  accounting_policy_source text,
  fgc_enabled boolean default false,
  fgc_percent numeric default 0,
  fgc_amount numeric default 0,
  fgc_basis text,
  fgc_payer text,
  fgc_charge_code text,
  transaction_origin text,
  service_charge_eligibility text,
  financial_status text,
  payment_status text,
  withdrawal_status text,
  approval_state text,
  policy_snapshot jsonb,
  agreed_labour_amount numeric,
  agreed_fabric_cost numeric,
  agreed_total_amount numeric,
  labour_withdrawal_percent numeric,
  fabric_withdrawal_percent numeric,
  negotiation_status text,
  proposal_version int default 0,
  client_approved_at timestamptz,
  tailor_accepted_at timestamptz,
  metadata jsonb default '{}',
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create index brovik_invoices_tailor on brovik_invoices (tailor_uid, updated_at desc);
create index brovik_invoices_client on brovik_invoices (client_uid, updated_at desc);
create index brovik_invoices_order on brovik_invoices (order_id);

-- Receipts from before payments went through the wallet.
create table brovik_receipts (
  id text primary key,
  client_uid text,
  tailor_uid text,
  amount numeric,
  currency text,
  metadata jsonb not null default '{}',
  updated_at timestamptz not null default now()
);

create index brovik_receipts_client on brovik_receipts (client_uid, updated_at desc);
