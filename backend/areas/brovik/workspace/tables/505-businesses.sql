-- Ids of people are texts in the tailoring tables, as rows may also name somebody who has no account.
create table brovik_business_profiles (
  id text primary key default gen_random_uuid()::text,
  owner_uid text not null unique,
  -- Printed on the business's card. Clients find the business by it.
  stable_shop_id text not null unique,
  business_name text not null,
  business_categories jsonb default '[]',
  garment_specializations jsonb default '[]',
  business_phone text,
  business_email text,
  business_address text,
  business_country text,
  business_logo_uri text,
  is_active boolean not null default true,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create index brovik_business_profiles_name on brovik_business_profiles (business_name);

-- What a workspace keeps of its business for the owner's next phone. The names are the app's.
create table brovik_native_snapshots (
  id text primary key,
  "businessProfile" jsonb,
  "createdAt" bigint,
  "updatedAt" bigint,
  -- A time, or milliseconds: the app sends either.
  updated_at text,
  metadata jsonb default '{}'
);

-- Notices for somebody with whom the sender does business.
create table items (
  id text primary key,
  parent_id text not null,
  owner_id text not null,
  -- Who wrote it. Null for the server's own notices.
  sender_uid text,
  type text,
  title text,
  message text,
  "clientUid" text,
  "clientPhone" text,
  "clientName" text,
  action jsonb,
  "sourceId" text,
  priority text,
  status text,
  read boolean default false,
  "readAt" bigint,
  "createdAt" bigint,
  "updatedAt" bigint,
  updated_at text,
  metadata jsonb default '{}',
  created_at timestamptz not null default now()
);

create index items_owner on items (owner_id, created_at desc);

-- What workspaces report to the staff's console.
create table commander_audit_events (
  id text primary key,
  module text,
  "eventType" text,
  title text,
  "businessName" text,
  "businessPhone" text,
  "actorUid" text,
  "actorName" text,
  source text,
  status text,
  "previousStatus" text,
  "workflowStage" text,
  "requestId" text,
  "orderId" text,
  "orderSerialNo" text,
  "clientId" text,
  "clientUid" text,
  "clientName" text,
  "clientPhone" text,
  "tailorId" text,
  "tailorName" text,
  "noteId" text,
  note text,
  "createdAt" bigint,
  "updatedAt" bigint,
  updated_at text,
  metadata jsonb default '{}'
);

-- Lets one phone send one person a push, for a few minutes. The phone's own push token stays here.
create table push_tickets (
  ticket text primary key,
  sender_uid text not null,
  recipient_uid text not null,
  expires_at timestamptz not null
);

-- Two businesses to find and to sign in as.
insert into ov_users (id, phone, display_name) values
  ('5b0a1c52-7d1e-4c7a-9a55-0e6f3b8d2a01', '+2348095550117', 'Folake Adeyemi'),
  ('5b0a1c52-7d1e-4c7a-9a55-0e6f3b8d2a02', '+2348095550142', 'Musa Danjuma');

insert into brovik_business_profiles (
  owner_uid, stable_shop_id, business_name, business_categories, garment_specializations,
  business_phone, business_email, business_address, business_country
) values
  (
    '5b0a1c52-7d1e-4c7a-9a55-0e6f3b8d2a01', 'SHOP-FAC-2417', 'Folake Adeyemi Couture',
    '["Women", "Bridal"]', '["Iro and Buba", "Aso Oke Bridal Set", "Ankara Gown"]',
    '+2348095550117', 'hello@folakeadeyemi.example', '14 Herbert Macaulay Way, Yaba, Lagos', 'NG'
  ),
  (
    '5b0a1c52-7d1e-4c7a-9a55-0e6f3b8d2a02', 'SHOP-ARE-5083', 'Arewa Stitches',
    '["Men", "Children"]', '["Babban Riga", "Kaftan", "Jalabiya"]',
    '+2348095550142', 'orders@arewastitches.example', '7 Zoo Road, Kano', 'NG'
  );
