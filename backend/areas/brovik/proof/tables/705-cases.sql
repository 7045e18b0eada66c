-- What a client or a business has reported about an order or a sale. The office decides.
create table brovik_dispute_cases (
  id uuid primary key default gen_random_uuid(),
  case_reference text not null unique,
  transaction_type text not null check (transaction_type in ('order', 'market')),
  transaction_id text not null,
  transaction_reference text,
  customer_uid text not null,
  tb_uid text not null,
  opened_by_uid text not null,
  issue_reason text not null,
  requested_outcome text not null,
  policy_version int not null default 0,
  status text not null default 'new' check (status in ('new', 'in_review', 'resolved', 'closed')),
  opened_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create unique index brovik_dispute_cases_open on brovik_dispute_cases (transaction_type, transaction_id)
  where status in ('new', 'in_review');
create index brovik_dispute_cases_transaction on brovik_dispute_cases (transaction_id, opened_at desc);

create table brovik_case_messages (
  id uuid primary key default gen_random_uuid(),
  case_id uuid not null references brovik_dispute_cases (id),
  -- Null for the office.
  sender_user_id text,
  sender_role text not null check (sender_role in ('client', 'business', 'customer_care')),
  body text not null default '',
  -- A message that is sent again counts once.
  client_message_id text,
  sent_at timestamptz not null default clock_timestamp(),
  unique (case_id, sender_user_id, client_message_id)
);

create table brovik_case_attachments (
  message_id uuid primary key references brovik_case_messages (id),
  attachment_kind text not null check (attachment_kind in ('image', 'video', 'audio', 'document')),
  storage_path text not null,
  mime_type text,
  original_name text,
  size_bytes bigint,
  duration_ms bigint,
  file_hash text not null,
  hash_algorithm text not null default 'MD5'
);

create index brovik_case_attachments_path on brovik_case_attachments (storage_path);
