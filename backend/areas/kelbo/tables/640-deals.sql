-- What the provider prepares before a quotation.
create table kelbo_quotation_drafts (
  enquiry_id uuid primary key references kelbo_enquiries (id) on delete cascade,
  revision integer not null,
  -- Null after it was issued. The revision goes on.
  terms jsonb
);

create table kelbo_quotations (
  enquiry_id uuid not null references kelbo_enquiries (id) on delete cascade,
  version integer not null,
  status text not null default 'issued' check (
    status in ('issued', 'accepted', 'declined', 'superseded')
  ),
  terms jsonb not null,
  decided_at timestamptz,
  primary key (enquiry_id, version)
);

create table kelbo_offers (
  enquiry_id uuid not null references kelbo_enquiries (id) on delete cascade,
  version integer not null,
  side text not null check (side in ('buyer', 'provider')),
  -- Whether an open one has expired is a question of the time: see `kelbo_deals`.
  status text not null check (
    status in ('offered', 'countered', 'accepted', 'rejected', 'withdrawn', 'converted', 'superseded')
  ),
  quote_version integer not null,
  terms jsonb not null,
  expires_at timestamptz not null,
  decided_at timestamptz,
  primary key (enquiry_id, version)
);

create table kelbo_agreements (
  id uuid not null,
  version integer not null,
  enquiry_id uuid not null references kelbo_enquiries (id) on delete cascade,
  -- What both sides sign. It never changes: other words are another version.
  offer_version integer not null,
  content_hash text not null,
  review_status text check (review_status in ('pending', 'held', 'approved', 'rejected')),
  review_reason text not null default '',
  decision_reason text not null default '',
  is_fee_ready boolean not null default true,
  witness_id uuid references ov_users (id) on delete set null,
  witness_name text not null default '',
  witnessed_at timestamptz,
  finalized_at timestamptz,
  ledmor_id text not null default '',
  package_hash text not null default '',
  primary key (id, version),
  unique (enquiry_id, version)
);

create table kelbo_agreement_sides (
  agreement_id uuid not null,
  agreement_version integer not null,
  side text not null check (side in ('buyer', 'provider')),
  approved_at timestamptz,
  signed_at timestamptz,
  signer_id uuid references ov_users (id) on delete set null,
  -- As it was then.
  signer_name text not null default '',
  -- Whom this side wants as witness.
  witness_id uuid references ov_users (id) on delete set null,
  primary key (agreement_id, agreement_version, side),
  foreign key (agreement_id, agreement_version) references kelbo_agreements on delete cascade
);

create index kelbo_agreement_sides_witness on kelbo_agreement_sides (witness_id);

-- What phones have sent, so that a repeated request does nothing.
create table kelbo_deal_requests (
  user_id uuid not null references ov_users (id) on delete cascade,
  request_id uuid not null,
  primary key (user_id, request_id)
);
