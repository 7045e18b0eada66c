-- Two businesses may both have a member of staff "T1".
create table brovik_staff (
  business_uid text not null,
  id text not null,
  staff_id text,
  tailor_uid text,
  staff_uid text,
  staff_name text,
  staff_phone text,
  staff_email text,
  role text default 'staff',
  department text default 'production',
  skill_tags jsonb default '[]',
  active_jobs int default 0,
  completed_jobs int default 0,
  status text default 'active',
  source text default 'brovik_staff',
  payload jsonb default '{}',
  created_at_ms bigint,
  updated_at_ms bigint,
  primary key (business_uid, id)
);
