-- Newcomers may ask for what was written before them. The server opens no archive for it: the
-- phone of a member seals its own copy for the phones of the newcomer, and this relays it.
create table ov_group_history_requests (
  id uuid primary key default gen_random_uuid(),
  conversation_id uuid not null references ov_conversations (id) on delete cascade,
  requester_user_id uuid not null references ov_users (id) on delete cascade,
  from_at timestamptz not null,
  to_at timestamptz not null,
  status text not null default 'pending' check (status in ('pending', 'approved', 'declined')),
  reason text,
  created_at timestamptz not null default now(),
  decided_at timestamptz
);

create unique index ov_group_history_requests_pending
  on ov_group_history_requests (conversation_id, requester_user_id) where status = 'pending';

create index ov_group_history_requests_newest
  on ov_group_history_requests (conversation_id, requester_user_id, created_at desc);

-- One for each approved request, under the same id.
create table ov_group_history_transfers (
  id uuid primary key references ov_group_history_requests (id) on delete cascade,
  status text not null default 'pending_source',
  source_user_id uuid references ov_users (id) on delete set null,
  claimed_at timestamptz,
  payload_ciphertext text,
  recipient_envelopes jsonb,
  message_count int,
  payload_digest text,
  expires_at timestamptz not null default now() + interval '7 days'
);
