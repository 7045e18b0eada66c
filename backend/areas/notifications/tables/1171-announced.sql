-- The database tells them once, with the request or invitation itself.
alter table ov_contact_requests drop column announced_at;
alter table ov_group_invitations drop column announced_at;
