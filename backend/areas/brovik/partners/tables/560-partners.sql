create table brovik_b2b_relationships (
  id text primary key,
  pair_key text not null unique generated always as (
    least(business_a_uid collate "C", business_b_uid)
    || ':' || greatest(business_a_uid collate "C", business_b_uid)
  ) stored,
  business_a_uid text not null,
  business_b_uid text not null,
  business_a_shop_id text,
  business_b_shop_id text,
  initiator_uid text,
  recipient_uid text,
  status text not null default 'pending'
    check (status in ('pending', 'active', 'declined', 'suspended', 'ended')),
  requested_at timestamptz,
  accepted_at timestamptz,
  accepted_by_uid text,
  declined_at timestamptz,
  declined_by_uid text,
  suspended_at timestamptz,
  ended_at timestamptz,
  last_status_changed_by_uid text,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  check (business_a_uid <> business_b_uid)
);

create index brovik_b2b_relationships_a on brovik_b2b_relationships (business_a_uid);
create index brovik_b2b_relationships_b on brovik_b2b_relationships (business_b_uid);

-- One business asks another to do part of an order.
create table brovik_sublet_offers (
  id text primary key,
  parent_order_id text not null,
  parent_order_serial text,
  b2b_relationship_id text not null references brovik_b2b_relationships (id),
  origin_business_uid text not null,
  receiving_business_uid text not null,
  origin_shop_id text,
  receiving_shop_id text,
  scope_mode text not null check (scope_mode in ('whole', 'parts')),
  scope_items jsonb default '[]',
  custom_scope text,
  material_responsibility text default 'originating'
    check (material_responsibility in ('originating', 'receiving', 'shared')),
  measurements_snapshot jsonb default '[]',
  style_references_snapshot jsonb default '[]',
  handover_method text,
  return_method text,
  notes text,
  status text not null default 'offered'
    check (status in ('offered', 'negotiating', 'accepted', 'declined', 'cancelled')),
  current_round int not null default 1,
  current_amount numeric not null check (current_amount > 0),
  completion_date text,
  current_proposed_by_uid text,
  agreed_amount numeric,
  accepted_by_uid text,
  accepted_at timestamptz,
  declined_by_uid text,
  declined_at timestamptz,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create index brovik_sublet_offers_origin on brovik_sublet_offers (origin_business_uid);
create index brovik_sublet_offers_receiving on brovik_sublet_offers (receiving_business_uid);

create table brovik_sublet_negotiation_rounds (
  id text primary key default gen_random_uuid()::text,
  offer_id text not null references brovik_sublet_offers (id),
  round_number int not null,
  proposed_by_uid text not null,
  amount numeric not null check (amount > 0),
  completion_date text,
  notes text,
  created_at timestamptz not null default now(),
  unique (offer_id, round_number)
);

create table brovik_sublets (
  id text primary key default gen_random_uuid()::text,
  offer_id text not null unique references brovik_sublet_offers (id),
  parent_order_id text not null,
  parent_order_serial text,
  b2b_relationship_id text not null,
  origin_business_uid text not null,
  receiving_business_uid text not null,
  origin_shop_id text,
  receiving_shop_id text,
  scope_mode text not null,
  scope_items jsonb not null default '[]',
  custom_scope text,
  material_responsibility text,
  measurements_snapshot jsonb not null default '[]',
  style_references_snapshot jsonb not null default '[]',
  production_attachments_snapshot jsonb not null default '[]',
  handover_method text,
  return_method text,
  notes text,
  agreed_amount numeric not null,
  completion_date text,
  accepted_round int not null,
  accepted_by_uid text,
  accepted_at timestamptz,
  status text not null default 'accepted' check (
    status in (
      'accepted', 'awaiting_handover', 'materials_received', 'in_progress', 'ready_for_return',
      'returned', 'approved', 'completed', 'cancelled', 'disputed'
    )
  ),
  vantic numeric not null default 0,
  fgc numeric not null default 0,
  orvanta_sublet_fee numeric not null default 0,
  automatic_vat numeric not null default 0,
  client_financials_separate boolean not null default true,
  awaiting_handover_at timestamptz,
  materials_received_at timestamptz,
  in_progress_at timestamptz,
  ready_for_return_at timestamptz,
  returned_at timestamptz,
  approved_at timestamptz,
  completed_at timestamptz,
  last_status_changed_by_uid text,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create index brovik_sublets_origin on brovik_sublets (origin_business_uid);
create index brovik_sublets_receiving on brovik_sublets (receiving_business_uid);
create index brovik_sublets_order on brovik_sublets (parent_order_id);

create table brovik_sublet_progress (
  id text primary key default gen_random_uuid()::text,
  sublet_id text not null references brovik_sublets (id),
  author_business_uid text not null,
  status_snapshot text,
  note text,
  photo_url text,
  photo_storage_path text,
  created_at timestamptz not null default now()
);

create index brovik_sublet_progress_sublet on brovik_sublet_progress (sublet_id, created_at);

create table brovik_sublet_audit_events (
  id text primary key default gen_random_uuid()::text,
  event_type text not null,
  entity_type text not null,
  entity_id text not null,
  b2b_relationship_id text,
  sublet_offer_id text,
  sublet_id text,
  parent_order_id text,
  party_a_uid text,
  party_b_uid text,
  actor_business_uid text,
  from_status text,
  to_status text,
  amount numeric,
  details jsonb not null default '{}',
  occurred_at timestamptz not null default clock_timestamp()
);

create index brovik_sublet_audit_events_sublet on brovik_sublet_audit_events (sublet_id, occurred_at);
create index brovik_sublet_audit_events_link
  on brovik_sublet_audit_events (b2b_relationship_id, occurred_at);

create table brovik_sublet_notifications (
  -- The app only marks notices with such an id.
  id text primary key default gen_random_uuid()::text,
  notification_type text not null,
  title text not null,
  message text not null,
  recipient_business_uid text not null,
  sender_business_uid text,
  b2b_relationship_id text,
  sublet_id text,
  sublet_offer_id text,
  parent_order_id text,
  action jsonb,
  priority text not null default 'normal',
  read_at timestamptz,
  created_at timestamptz not null default clock_timestamp()
);

create index brovik_sublet_notifications_recipient
  on brovik_sublet_notifications (recipient_business_uid, created_at desc);
