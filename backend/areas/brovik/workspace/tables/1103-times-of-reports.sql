-- Lists of them are sorted by it.
alter table commander_audit_events alter column updated_at set default now();
update commander_audit_events set updated_at = now() where updated_at is null;
