-- Two people who are connected, or were. Connecting again makes a new row; the newest one counts.
create table ov_relationships (
  id uuid primary key default gen_random_uuid(),
  low_user_id uuid not null,
  high_user_id uuid not null,
  state text not null default 'active'
    check (state in ('active', 'disconnected', 'terminated', 'counterpart_deleted')),
  created_at timestamptz not null default clock_timestamp(),
  ended_at timestamptz,
  check (low_user_id < high_user_id)
);

create unique index ov_relationships_active on ov_relationships (low_user_id, high_user_id)
  where state = 'active';

create index ov_relationships_newest on ov_relationships (low_user_id, high_user_id, created_at desc);

create index ov_relationships_high on ov_relationships (high_user_id);

-- A block ends by itself. While it lasts, neither of the two reaches the other.
create table ov_relationship_blocks (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null references ov_users (id) on delete cascade,
  blocked_user_id uuid not null,
  blocked_until timestamptz not null,
  primary key (user_id, blocked_user_id)
);

-- What a phone still has to learn about the end of a relationship.
create table ov_relationship_events (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references ov_users (id) on delete cascade,
  actor_user_id uuid not null,
  relationship_id uuid not null references ov_relationships (id),
  event_at timestamptz not null default now(),
  payload jsonb not null
);

create index ov_relationship_events_user on ov_relationship_events (user_id, event_at);

-- Who had a number before the account was deleted: contacts may know the person by the old id.
create table ov_departed_users (
  id uuid primary key,
  phone_key text,
  departed_at timestamptz not null default now()
);
