-- How far somebody is in the questionnaire, as the phone has sent it.
create table ov_biography_journeys (
  user_id uuid primary key references ov_users (id) on delete cascade,
  checkpoint jsonb not null,
  saved_at timestamptz not null default now()
);

-- What people say of their working lives.
create table ov_biography_claims (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references ov_users (id) on delete cascade,
  category text not null,
  claim_type text not null,
  statement text not null,
  structured_data jsonb not null,
  -- The same claim, sent again, is one.
  content_key text not null,
  verification_status text not null default 'unverified',
  dispute_status text not null default 'none',
  visibility text not null default 'orvanta_users'
    check (visibility in ('public', 'orvanta_users', 'contacts', 'private')),
  sensitive boolean not null default false,
  start_date date,
  end_date date,
  withdrawn_at timestamptz,
  created_at timestamptz not null default clock_timestamp(),
  unique (user_id, content_key)
);

create table ov_biography_invitations (
  id uuid primary key default gen_random_uuid(),
  claim_id uuid not null references ov_biography_claims (id) on delete cascade,
  verifier_id uuid not null references ov_users (id) on delete cascade,
  relationship_context text not null,
  decision text check (decision in ('yes', 'cannot_confirm', 'dont_know')),
  created_at timestamptz not null default now()
);

-- One open invitation for each of the two, and one "yes".
create unique index ov_biography_invitations_open on ov_biography_invitations (claim_id, verifier_id)
  where decision is null or decision = 'yes';

create index ov_biography_invitations_verifier on ov_biography_invitations (verifier_id);

-- The claims that may be used for a biography, and for which readers.
create table ov_biography_permissions (
  claim_id uuid primary key references ov_biography_claims (id) on delete cascade,
  audience text not null check (audience in ('orvanta_users', 'contacts', 'public')),
  granted_at timestamptz not null default clock_timestamp()
);

-- All versions of the biographies. None is ever changed, except for what its owner decides about it.
create table ov_biography_stories (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references ov_users (id) on delete cascade,
  style text not null,
  disclosure_audience text not null,
  short_text text not null,
  -- Of the full biography: [{ text, source_ids }].
  paragraphs jsonb not null,
  source_claim_ids uuid[] not null,
  revision_action text not null,
  validation_status text not null,
  -- What the owner lets readers see of it. Until then, they see nothing.
  choices jsonb,
  approved_at timestamptz,
  revoked_at timestamptz,
  created_at timestamptz not null default clock_timestamp()
);

create unique index ov_biography_stories_published on ov_biography_stories (user_id)
  where approved_at is not null and revoked_at is null;

create index ov_biography_stories_user on ov_biography_stories (user_id, created_at desc);
