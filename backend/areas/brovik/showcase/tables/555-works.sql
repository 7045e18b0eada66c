-- Finished works. The whole entry is in the metadata, which the app prefers.
create table brovik_catalog (
  id text primary key,
  tailor_uid text,
  title text,
  description text,
  image text,
  price numeric default 0,
  tags jsonb default '[]',
  metadata jsonb default '{}',
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create index brovik_catalog_tailor on brovik_catalog (tailor_uid, updated_at desc);

-- Ready-made garments on offer. The asking price is in the metadata.
create table brovik_market_listings (
  id text primary key,
  seller_uid text not null,
  shop_id text,
  business_name text,
  title text,
  garment_type text,
  description text,
  size_note text,
  colour text,
  material text,
  global_fabric_id text,
  quantity int not null default 0 check (quantity >= 0),
  media jsonb default '[]',
  pricing_mode text default 'bargainable',
  status text default 'active',
  metadata jsonb default '{}',
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create index brovik_market_listings_newest on brovik_market_listings (status, updated_at desc);
create index brovik_market_listings_seller on brovik_market_listings (seller_uid, updated_at desc);

-- Price limits, which only the seller may see.
create table brovik_market_limits (
  listing_id text primary key references brovik_market_listings (id) on delete cascade,
  "minimumAcceptablePrice" jsonb,
  "autoDeclineBelow" jsonb
);

create table brovik_market_agreements (
  id text primary key,
  -- One for each request.
  request_id text unique,
  listing_id text not null,
  seller_uid text not null,
  buyer_uid text not null,
  proposal_version int default 0,
  listing_snapshot jsonb default '{}',
  agreed_garment_amount numeric not null default 0,
  delivery_method text,
  delivery_address text,
  delivery_fee numeric default 0,
  vat_enabled boolean default false,
  vat_percent numeric default 0,
  vat_amount numeric default 0,
  vantic_percent numeric default 0,
  vantic_amount numeric default 0,
  dgc_percent numeric default 0,
  dgc_amount numeric default 0,
  total_amount numeric not null default 0,
  policy_snapshot jsonb default '{}',
  proposal_history jsonb default '[]',
  full_payment_required boolean default true,
  payment_status text default 'unpaid',
  fulfilment_status text default 'awaiting_payment',
  pi_id text,
  pi_no text,
  cofra_reference text,
  packaging_evidence_id text,
  receipt_evidence_id text,
  receipt_eligibility_started_at timestamptz,
  receipt_source text,
  receipt_fallback_at timestamptz,
  receipt_fallback_source text,
  receipt_fallback_proof jsonb default '{}',
  receipt_confirmed_at timestamptz,
  dispute_eligibility_expires_at timestamptz,
  return_eligibility_expires_at timestamptz,
  accepted_at timestamptz,
  packaged_at timestamptz,
  in_transit_at timestamptz,
  received_at timestamptz,
  delivered_at timestamptz,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create index brovik_market_agreements_seller on brovik_market_agreements (seller_uid, updated_at desc);
create index brovik_market_agreements_buyer on brovik_market_agreements (buyer_uid, updated_at desc);
