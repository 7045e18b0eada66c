create table ov_contact_requests (
  id text primary key default gen_random_uuid(),
  firestore_doc_id text unique,
  from_uid uuid not null references ov_users (id) on delete cascade,
  from_name text not null default '',
  from_phone text not null default '',
  from_avatar text not null default '',
  to_uid uuid not null references ov_users (id) on delete cascade,
  to_name text not null default '',
  to_phone text not null default '',
  to_avatar text not null default '',
  note text not null default '',
  status text not null default 'pending' check (status in ('pending', 'accepted', 'rejected')),
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  metadata jsonb not null default '{}',
  request_type text not null default 'contact_request'
    check (request_type in ('contact_request', 'resync_request')),
  -- The account under which the receiver knew the sender, or the other way round.
  historical_user_id uuid,
  check (from_uid <> to_uid)
);

create unique index ov_contact_requests_pending on ov_contact_requests (from_uid, to_uid)
  where status = 'pending';

create index ov_contact_requests_to on ov_contact_requests (to_uid, status);

-- Until people can verify themselves, everyone counts as verified but these.
create table ov_unverified_users (
  user_id uuid primary key references ov_users (id) on delete cascade
);

-- What the sender's phone still has to learn: who said yes.
create table ov_contact_acceptances (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references ov_users (id) on delete cascade,
  accepted_by uuid not null references ov_users (id) on delete cascade,
  accepted_at timestamptz not null default now(),
  relationship_id uuid not null references ov_relationships (id),
  request_type text not null,
  historical_user_id uuid
);

create index ov_contact_acceptances_user on ov_contact_acceptances (user_id);
