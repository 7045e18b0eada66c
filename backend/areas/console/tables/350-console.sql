-- What the staff's console works on. The staff's web console uses the same tables. Columns in camel
-- case have the names that both use.
create table admin_audit_logs (
  id text primary key,
  "actorUid" text not null,
  action text not null,
  "targetType" text not null,
  "targetId" text not null,
  summary text not null,
  "createdAt" text not null,
  updated_at timestamptz not null default now(),
  metadata jsonb not null default '{}'
);

create index admin_audit_logs_target on admin_audit_logs ("targetType");

create table admin_login_requests (
  id text primary key,
  "staffUid" text not null,
  status text not null default 'pending'
    check (status in ('pending', 'approved', 'rejected', 'expired', 'cancelled')),
  email text,
  "staffEmail" text,
  "deviceName" text,
  browser text,
  "ipAddress" text,
  "approvedByUid" text,
  "approvedAt" text,
  "rejectedByUid" text,
  "rejectReason" text,
  "rejectedAt" text,
  "createdAt" text,
  "updatedAt" text,
  updated_at timestamptz not null default now(),
  metadata jsonb not null default '{}'
);

create index admin_login_requests_staff on admin_login_requests ("staffUid", status);

create table commander_approval_workflows (
  id text primary key,
  title text,
  "workflowType" text,
  status text,
  "requestedByUid" text,
  "requestedByName" text,
  "approvedByUid" text,
  "approvedByName" text,
  "approvedAt" text,
  "rejectedByUid" text,
  "rejectedByName" text,
  "rejectedAt" text,
  "createdAt" text,
  "updatedAt" text,
  updated_at timestamptz not null default now(),
  metadata jsonb not null default '{}'
);

create table commander_cases (
  id text primary key,
  title text,
  "caseType" text,
  status text,
  priority text,
  target text,
  "closedByUid" text,
  "closedByName" text,
  "closedAt" text,
  "createdAt" text,
  "updatedAt" text,
  updated_at timestamptz not null default now(),
  metadata jsonb not null default '{}'
);

create table commander_investigations (
  id text primary key,
  subject text,
  "investigationType" text,
  status text,
  target text,
  "resolvedByUid" text,
  "resolvedByName" text,
  "resolvedAt" text,
  "createdAt" text,
  "updatedAt" text,
  updated_at timestamptz not null default now(),
  metadata jsonb not null default '{}'
);

create table commander_export_requests (
  id text primary key,
  "reportType" text,
  period text,
  status text,
  note text,
  source text,
  "requestedByUid" text,
  "requestedByName" text,
  "completedByUid" text,
  "completedByName" text,
  "completedAt" text,
  "createdAt" text,
  "updatedAt" text,
  updated_at timestamptz not null default now(),
  metadata jsonb not null default '{}'
);

create table governance_notifications (
  id text primary key,
  title text,
  audience text,
  status text,
  message text,
  "archivedByUid" text,
  "archivedByName" text,
  "archivedAt" text,
  "createdAt" text,
  "updatedAt" text,
  updated_at timestamptz not null default now(),
  metadata jsonb not null default '{}'
);

-- Written by the web console only.
create table commander_audit_logs (
  id text primary key,
  action text,
  module text,
  "targetType" text,
  "targetId" text,
  summary text,
  "commanderName" text,
  "commanderUid" text,
  "actorUid" text,
  "createdAt" text,
  updated_at timestamptz not null default now(),
  metadata jsonb not null default '{}'
);

create table wallet_policies (
  id text primary key,
  retention text check (retention in ('30_days', '90_days', '180_days', '365_days', 'indefinite')),
  source text,
  "updatedByUid" text,
  "updatedByName" text,
  "updatedAt" text,
  updated_at timestamptz not null default now(),
  metadata jsonb not null default '{}'
);
