-- When the receiver got the push for it.
alter table ov_contact_requests add column announced_at timestamptz;
