-- The key of each phone, for which conversation keys are sealed.
create table ov_device_keys (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references ov_users (id) on delete cascade,
  device_id text not null,
  platform text not null,
  public_encryption_key text not null,
  algorithm text not null,
  created_at timestamptz not null default now(),
  unique (user_id, device_id)
);

-- The versions of a conversation's key. The server knows none of the keys: it keeps them sealed.
-- A private discussion of a group counts as a conversation here.
create table ov_conversation_keys (
  conversation_id uuid not null,
  version int not null,
  published_at timestamptz not null default now(),
  retired_at timestamptz,
  primary key (conversation_id, version)
);

create table ov_key_envelopes (
  conversation_id uuid not null,
  version int not null,
  recipient_device_key_id uuid not null references ov_device_keys (id) on delete cascade,
  encrypted_key text not null,
  nonce text not null,
  sender_public_key text not null,
  fetched_at timestamptz,
  primary key (conversation_id, version, recipient_device_key_id),
  foreign key (conversation_id, version) references ov_conversation_keys on delete cascade
);

create index ov_key_envelopes_device on ov_key_envelopes (recipient_device_key_id);
