-- Whether the bank knows a person by the same name, and what the staff make of it. The app uses the
-- columns in camel case.
create table wallet_verification_profiles (
  id uuid primary key references ov_users (id) on delete cascade,
  uid uuid generated always as (id) stored,
  "latestAccountName" text,
  "latestBankName" text,
  "nameMatchStatus" text,
  "personalAccountVerified" boolean not null default false,
  "businessAccountVerified" boolean not null default false,
  "verifiedAt" timestamptz,
  "commandCenterStatus" text check (
    "commandCenterStatus" in ('approved', 'rejected', 'held', 'more_info_requested')
  ),
  "approvedByUid" uuid,
  "approvalNote" text,
  "approvedAt" timestamptz,
  "rejectedByUid" uuid,
  "rejectionReason" text,
  "rejectedAt" timestamptz,
  "heldByUid" uuid,
  "holdReason" text,
  "heldAt" timestamptz,
  "updatedAt" timestamptz,
  updated_at timestamptz not null default now(),
  metadata jsonb not null default '{}'
);
