-- A client's requests to businesses, and the cards that businesses have sent to clients.
create table brovik_business_handshakes (
  id text primary key,
  tailor_uid text,
  business_uid text,
  client_uid text,
  client_name text,
  client_phone text,
  client_avatar text,
  conversation_id text,
  business_id text,
  business_name text,
  business_phone text,
  business_logo_uri text,
  business_address text,
  shop_id text,
  card_id text,
  message_id text,
  type text,
  source text,
  status text not null default 'pending' check (
    status in (
      'pending', 'pending_business_acceptance', 'pending_client_acceptance', 'delivered',
      'accepted', 'declined'
    )
  ),
  metadata jsonb default '{}',
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create index brovik_business_handshakes_client
  on brovik_business_handshakes (client_uid, updated_at desc);
create index brovik_business_handshakes_business
  on brovik_business_handshakes (business_uid, status, updated_at desc);

create table brovik_following_businesses (
  id text primary key,
  follow_id text,
  client_uid text,
  follower_uid text,
  business_uid text,
  tailor_uid text,
  owner_uid text,
  shop_id text,
  stable_shop_id text,
  tailor_id text,
  business_id text,
  business_name text,
  business_phone text,
  business_address text,
  business_email text,
  business_category text,
  business_country text,
  business_logo_uri text,
  owner_name text,
  status text default 'following',
  source text default 'follow_business',
  followed_at_ms bigint,
  created_at_ms bigint,
  updated_at_ms bigint,
  payload jsonb default '{}'
);

create index brovik_following_businesses_client
  on brovik_following_businesses (client_uid, updated_at_ms desc);

-- The client book. Two businesses may have the same client.
create table brovik_contacts (
  tailor_uid text not null,
  id text not null,
  contact_type text,
  name text,
  phone text,
  photo text,
  -- The client's own account.
  uid text,
  measurements jsonb,
  job_history jsonb,
  metadata jsonb default '{}',
  source text,
  source_card_id text,
  shop_id text,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  primary key (tailor_uid, id)
);

create index brovik_contacts_newest on brovik_contacts (tailor_uid, updated_at desc);

-- Which measurements a business takes.
create table brovik_measurement_setup (
  owner_uid text primary key,
  fields jsonb not null default '[]',
  payload jsonb default '{}',
  updated_at timestamptz not null default now()
);

create table brovik_individual_measurements (
  owner_uid text primary key,
  unit text not null default 'cm' check (unit in ('cm', 'inch')),
  template_fields jsonb not null default '[]',
  measurements jsonb not null default '[]',
  updated_at timestamptz not null default now()
);
