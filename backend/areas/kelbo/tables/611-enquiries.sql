create table kelbo_departments (
  id uuid primary key default gen_random_uuid(),
  business_id uuid not null references kelbo_businesses (id) on delete cascade,
  name text not null check (name = trim(name) and name <> ''),
  created_at timestamptz not null default now()
);

create unique index kelbo_departments_name on kelbo_departments (business_id, lower(name));

create table kelbo_routes (
  business_id uuid not null references kelbo_businesses (id) on delete cascade,
  -- Why somebody writes, or "fallback" or "escalation".
  purpose text not null,
  department_id uuid not null references kelbo_departments (id) on delete cascade,
  primary key (business_id, purpose)
);

-- The queues of a representative, besides the general one.
create table kelbo_queue_members (
  representative_id uuid not null references kelbo_representatives (id) on delete cascade,
  department_id uuid not null references kelbo_departments (id) on delete cascade,
  primary key (representative_id, department_id)
);

-- An enquiry, and the case that it is for the business.
create table kelbo_enquiries (
  id uuid primary key default gen_random_uuid(),
  sender text not null,
  from_user_id uuid not null references ov_users (id) on delete cascade,
  to_business_id uuid not null references kelbo_businesses (id) on delete cascade,
  -- The phone sends it again with a repeated request.
  request_id uuid,
  purpose text not null,
  subject text not null,
  message text not null,
  status text not null default 'sent' check (status in ('sent', 'acknowledged', 'responded')),
  revision integer not null default 1,
  is_escalated boolean not null default false,
  -- Null is the general queue.
  department_id uuid references kelbo_departments (id) on delete set null,
  assignee_id uuid references ov_users (id) on delete set null,
  created_at timestamptz not null default now(),
  unique (from_user_id, request_id)
);

create index kelbo_enquiries_sender on kelbo_enquiries (sender, created_at desc);
create index kelbo_enquiries_business on kelbo_enquiries (to_business_id, created_at desc);

create table kelbo_responses (
  id uuid primary key default gen_random_uuid(),
  enquiry_id uuid not null references kelbo_enquiries (id) on delete cascade,
  user_id uuid references ov_users (id) on delete set null,
  message text not null,
  created_at timestamptz not null default now()
);

create index kelbo_responses_enquiry on kelbo_responses (enquiry_id, created_at);

-- How a case has moved within the business. Names are kept as they were.
create table kelbo_case_history (
  enquiry_id uuid not null references kelbo_enquiries (id) on delete cascade,
  revision integer not null,
  action text not null,
  department_name text not null default '',
  assignee_name text not null default '',
  reason text not null default '',
  created_at timestamptz not null default now(),
  primary key (enquiry_id, revision)
);
