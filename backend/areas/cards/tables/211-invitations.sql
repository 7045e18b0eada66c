-- Invitations to Orvanta that left a phone together with a business card.
create table orvanta_invitations (
  id text primary key,
  inviter_uid uuid references ov_users (id) on delete cascade,
  inviter_name text not null,
  inviter_photo text not null default '',
  referral_code text not null,
  invite_link text not null,
  business_card_id text not null,
  business_card_version int not null,
  channel text not null,
  created_at timestamptz not null default now(),
  metadata jsonb not null default '{}'
);

create table bcg_card_invitations (
  card_id uuid not null references bcg_cards (id) on delete cascade,
  invitation_id text not null references orvanta_invitations (id) on delete cascade,
  linked_at timestamptz not null default clock_timestamp(),
  primary key (card_id, invitation_id)
);
