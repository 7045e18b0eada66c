-- Contacts who may see a card, while it is published.
create table bcg_card_grants (
  card_id uuid not null references bcg_cards (id) on delete cascade,
  grantee_id uuid not null references ov_users (id) on delete cascade,
  granted_at timestamptz not null default clock_timestamp(),
  primary key (card_id, grantee_id)
);

create index bcg_card_grants_grantee on bcg_card_grants (grantee_id, granted_at desc);

create table bcg_card_requests (
  id uuid primary key default gen_random_uuid(),
  requester_id uuid not null references ov_users (id) on delete cascade,
  recipient_id uuid not null references ov_users (id) on delete cascade,
  status text not null default 'pending'
    check (status in ('pending', 'accepted', 'declined', 'cancelled')),
  created_at timestamptz not null default clock_timestamp(),
  expires_at timestamptz not null default now() + interval '7 days'
);

create index bcg_card_requests_requester on bcg_card_requests (requester_id, created_at desc);
create index bcg_card_requests_recipient on bcg_card_requests (recipient_id, created_at desc);
