-- Films of packing and opening parcels. Never changed or deleted.
create table brovik_transaction_evidence (
  id text primary key default gen_random_uuid()::text,
  transaction_type text not null check (transaction_type in ('order', 'market')),
  order_id text,
  order_reference text,
  market_agreement_id text,
  market_listing_id text,
  return_id text,
  seller_uid text not null,
  buyer_uid text,
  business_id text,
  payment_reference text,
  delivery_reference text,
  evidence_type text not null check (
    evidence_type in (
      'tb_original_packaging_video', 'ic_receipt_opening_video', 'ic_return_packaging_video',
      'tb_return_opening_video', 'inspection_evidence'
    )
  ),
  storage_bucket text not null default 'brovik-evidence',
  storage_path text not null,
  mime_type text,
  duration_seconds numeric,
  file_size bigint,
  file_hash text not null check (file_hash <> ''),
  hash_algorithm text,
  recording_timestamp timestamptz,
  upload_timestamp timestamptz,
  policy_version int default 0,
  device_session_evidence jsonb default '{}',
  metadata jsonb default '{}',
  created_by_uid text not null,
  created_at timestamptz not null default now()
);

create index brovik_transaction_evidence_order
  on brovik_transaction_evidence (order_id, created_at desc);
create index brovik_transaction_evidence_agreement
  on brovik_transaction_evidence (market_agreement_id, created_at desc);

create table brovik_returns (
  id text primary key default gen_random_uuid()::text,
  customer_care_ticket_id text,
  transaction_type text not null check (transaction_type in ('order', 'market')),
  order_id text,
  market_agreement_id text,
  seller_uid text not null,
  buyer_uid text not null,
  status text not null default 'approved',
  resolution_type text,
  return_type text,
  reason text,
  requested_outcome text,
  approved_outcome text,
  responsible_delivery_payer text,
  return_delivery_method text,
  pickup_address text,
  destination_address text,
  courier_name text,
  tracking_reference text,
  delivery_fee numeric not null default 0,
  approved_at timestamptz,
  approved_by_authority text,
  ic_return_packaging_evidence_id text,
  tb_return_opening_evidence_id text,
  return_handover_at timestamptz,
  tb_received_at timestamptz,
  inspection_started_at timestamptz,
  inspection_completed_at timestamptz,
  handover_deadline_at timestamptz,
  transit_deadline_at timestamptz,
  inspection_deadline_at timestamptz,
  inspection_decision text,
  inspection_reason text,
  correction_cycle int,
  correction_status text,
  replacement_status text,
  inventory_action text,
  inventory_action_at timestamptz,
  completed_at timestamptz,
  financial_action_id text,
  policy_version int not null default 0,
  policy_snapshot jsonb not null default '{}',
  metadata jsonb not null default '{}',
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create index brovik_returns_seller on brovik_returns (seller_uid, updated_at desc);
create index brovik_returns_buyer on brovik_returns (buyer_uid, updated_at desc);

create table brovik_return_inspections (
  id text primary key default gen_random_uuid()::text,
  return_id text not null references brovik_returns (id),
  details jsonb not null default '{}',
  created_at timestamptz not null default now()
);

create table brovik_job_correction_cycles (
  id text primary key default gen_random_uuid()::text,
  order_id text not null,
  cycle_no int not null,
  details jsonb not null default '{}',
  created_at timestamptz not null default now(),
  unique (order_id, cycle_no)
);

insert into storage.buckets (id) values ('brovik-evidence'), ('brovik-case-media');
