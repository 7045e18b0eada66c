-- The two people of a direct conversation: their ids in ascending order, joined by "_". Postgres reads
-- an id with its hyphens elsewhere, too: then the same two could have many conversations.
create function direct_participants(conversation_key text) returns uuid[]
language sql immutable as $$
  select case
    when conversation_key
        ~ '^[0-9a-f]{8}(-[0-9a-f]{4}){4}[0-9a-f]{8}_[0-9a-f]{8}(-[0-9a-f]{4}){4}[0-9a-f]{8}$'
      and left(conversation_key, 36) collate "C" < right(conversation_key, 36)
    then array[left(conversation_key, 36), right(conversation_key, 36)]::uuid[]
  end
$$;

create table ov_conversations (
  id uuid primary key default gen_random_uuid(),
  conversation_key text not null unique,
  type text not null default 'direct' check (type in ('direct', 'group')),
  title text not null default '',
  created_by_user_id uuid,
  last_message text not null default '',
  last_message_at timestamptz,
  last_message_type text,
  last_sender_user_id uuid,
  metadata jsonb not null default '{}',
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  constraint "a direct conversation has two people"
    check (type = 'group' or direct_participants(conversation_key) is not null)
);

create index ov_conversations_participants on ov_conversations
  using gin (direct_participants(conversation_key));

create table ov_conversation_members (
  id uuid primary key default gen_random_uuid(),
  conversation_id uuid not null references ov_conversations (id) on delete cascade,
  user_id uuid not null references ov_users (id) on delete cascade,
  -- "admin" and "member" in direct conversations; "owner", "administrator" and "member" in groups.
  role text not null default 'member',
  member_status text not null default 'active',
  joined_at timestamptz not null default now(),
  -- When a group last gained or lost a member or a phone, or one got another role. Phones follow
  -- their own row.
  members_changed_at timestamptz,
  unread_count int not null default 0,
  last_read_message_id uuid,
  last_read_at timestamptz,
  -- What a member chose for a group; direct conversations have ov_chat_settings.
  muted boolean not null default false,
  archived boolean not null default false,
  unique (conversation_id, user_id)
);

create index ov_conversation_members_user on ov_conversation_members (user_id);

create table ov_messages (
  id uuid primary key default gen_random_uuid(),
  conversation_id uuid not null references ov_conversations (id) on delete cascade,
  sender_user_id uuid not null,
  receiver_user_id uuid,
  group_id uuid,
  client_message_id text,
  encrypted_text text,
  rich_text text,
  body text not null default '',
  message_type text not null default 'text',
  reply_to_message_id uuid,
  reply_to_external_id text,
  metadata jsonb not null default '{}' check (jsonb_typeof(metadata) = 'object'),
  status text not null default 'sent',
  sent_at timestamptz not null default now(),
  created_at timestamptz not null default now(),
  delivered_at timestamptz,
  read_at timestamptz,
  media_saved_at timestamptz,
  unique (conversation_id, sender_user_id, client_message_id),
  -- The other phones load a message whole. The longest that this app sends is about half of this.
  constraint "a message has an end" check (
    length(concat(encrypted_text, rich_text, body, metadata)) <= 4000000
  ),
  constraint "no clear text beside cipher text" check (
    encrypted_text is null
    or concat(
      body, rich_text, metadata ->> 'text', metadata ->> 'plainText', metadata ->> 'plain_text',
      metadata ->> 'richText', metadata ->> 'rich_text', metadata ->> 'caption',
      metadata #>> '{replyTo,text}', metadata #>> '{reply_to,text}'
    ) = ''
  )
);

create index ov_messages_by_time on ov_messages (conversation_id, sent_at desc);

create index ov_messages_unread on ov_messages (conversation_id, receiver_user_id)
  where status <> 'read';

create table ov_chat_settings (
  owner_uid uuid not null references ov_users (id) on delete cascade,
  contact_uid uuid not null,
  conversation_id text not null default '',
  muted boolean not null default false,
  archived boolean not null default false,
  blocked boolean not null default false,
  disappearing_messages text,
  theme text,
  updated_at timestamptz not null default now(),
  primary key (owner_uid, contact_uid)
);

-- One row for what somebody is doing in a conversation, named as the phones name it.
create table typing (
  conversation_id text not null,
  user_id uuid not null references ov_users (id) on delete cascade,
  is_typing boolean not null default false,
  activity_type text not null default 'idle',
  expires_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  primary key (conversation_id, user_id)
);

-- What a group has beside its conversation, whose title is the group's name.
create table ov_group_profiles (
  conversation_id uuid primary key references ov_conversations (id) on delete cascade,
  group_type text not null default 'private',
  purpose text not null default '',
  description text not null default '',
  group_image_url text,
  -- The policies and rules with which it was founded.
  charter jsonb not null default '{}',
  -- The same for every attempt to create one group.
  creation_token text,
  created_by_user_id uuid,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  deleted_at timestamptz,
  unique (created_by_user_id, creation_token)
);

create table ov_group_invitations (
  id uuid primary key default gen_random_uuid(),
  conversation_id uuid not null references ov_conversations (id) on delete cascade,
  invited_user_id uuid not null references ov_users (id) on delete cascade,
  inviter_user_id uuid references ov_users (id) on delete set null,
  proposed_role text not null default 'member',
  message text,
  status text not null default 'pending',
  reason text,
  expires_at timestamptz not null,
  created_at timestamptz not null default now(),
  decided_at timestamptz
);

create unique index ov_group_invitations_pending
  on ov_group_invitations (conversation_id, invited_user_id) where status = 'pending';

create index ov_group_invitations_invited on ov_group_invitations (invited_user_id);
