-- What a client (the sender) asks of a business (the receiver), and the terms between them. The app
-- reads requests from the columns, and what has no column from the payload.
create table brovik_job_requests (
  id text primary key,
  sender_uid text,
  receiver_uid text,
  client_id text,
  business_id text,
  status text default 'pending',
  workflow_stage text default 'pending_review',
  title text,
  description text,
  garment_type text,
  global_garment_id text,
  business_garment_id text,
  garment_image text,
  garment_snapshot jsonb default '{}',
  pieces numeric default 1,
  embroidery boolean default false,
  lining boolean default false,
  fabric_source text default 'client',
  fabric_type text,
  global_fabric_id text,
  fabric_qty text,
  delivery_method text default 'pickup',
  fabric_image text,
  style_image text,
  style_references jsonb default '[]',
  style_reference_snapshot jsonb default '[]',
  tryon_note text,
  client_note text,
  business_note text,
  measurements jsonb,
  labour_amount numeric,
  fabric_cost numeric,
  total_amount numeric,
  labour_withdrawal_percent numeric,
  fabric_withdrawal_percent numeric,
  negotiation_status text,
  proposal_version int default 0,
  proposal_by text,
  proposal_sent_at timestamptz,
  client_approved_at timestamptz,
  tailor_accepted_at timestamptz,
  payload jsonb default '{}',
  -- Who has deleted it, each for themselves.
  hidden_from text[] not null default '{}',
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create index brovik_job_requests_sender on brovik_job_requests (sender_uid, updated_at desc);
create index brovik_job_requests_receiver on brovik_job_requests (receiver_uid, updated_at desc);

-- Pictures on their way from one phone to the other.
create table brovik_relay_attachments (
  id text primary key default gen_random_uuid()::text,
  request_id text,
  order_id text,
  attachment_type text not null
    check (attachment_type in ('fabric_image', 'style_image', 'garment_image')),
  storage_bucket text not null,
  storage_path text not null,
  original_name text,
  mime_type text,
  size_bytes bigint,
  sender_uid text,
  receiver_uid text,
  delivered_at timestamptz,
  media_saved_at timestamptz,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  unique (storage_bucket, storage_path)
);

create index brovik_relay_attachments_request on brovik_relay_attachments (request_id);
create index brovik_relay_attachments_order on brovik_relay_attachments (order_id);
