-- Business cards. The design that was saved last is here; what is being edited lies in the session.
create table bcg_cards (
  id uuid primary key default gen_random_uuid(),
  owner_id uuid not null references ov_users (id) on delete cascade,
  status text not null default 'draft',
  version int not null default 1,
  design jsonb not null,
  created_at timestamptz not null default clock_timestamp(),
  -- An archived card is there for nobody any more.
  archived_at timestamptz
);

create index bcg_cards_owner on bcg_cards (owner_id, created_at desc);

create table bcg_card_versions (
  card_id uuid not null references bcg_cards (id) on delete cascade,
  version int not null,
  design jsonb not null,
  saved_at timestamptz not null default now(),
  primary key (card_id, version)
);

create table bcg_editor_sessions (
  card_id uuid primary key references bcg_cards (id) on delete cascade,
  edit_revision int not null default 1,
  -- Whole designs, oldest first.
  history jsonb not null,
  cursor int not null default 0,
  clipboard jsonb not null default '[]'
);

create table bcg_assets (
  id uuid primary key default gen_random_uuid(),
  owner_id uuid not null references ov_users (id) on delete cascade,
  kind text not null check (kind in ('logo', 'background', 'graphic')),
  content_type text not null check (content_type in ('image/png', 'image/jpeg', 'image/webp')),
  bytes bytea not null,
  created_at timestamptz not null default now()
);

create table bcg_card_assets (
  card_id uuid not null references bcg_cards (id) on delete cascade,
  asset_id uuid not null references bcg_assets (id) on delete cascade,
  purpose text not null,
  primary key (card_id, asset_id)
);
