-- The device whose session sent the record.
alter table ov_usage_sessions add column device_id text;
alter table ov_diagnostic_events add column device_id text;
create index ov_usage_sessions_user on ov_usage_sessions (user_id, opened_at desc);
create index ov_diagnostic_events_user on ov_diagnostic_events (user_id, id desc);
