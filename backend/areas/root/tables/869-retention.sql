-- For finding what has grown old. These tables grow in the order of time, so tiny indexes are enough.
create index ov_usage_sessions_age on ov_usage_sessions using brin (opened_at);
create index ov_diagnostic_events_age on ov_diagnostic_events using brin (received_at);
create index ov_message_receipts_age on ov_message_receipts using brin (read_at);
create index items_age on items using brin (created_at);
create index brovik_relay_attachments_age on brovik_relay_attachments using brin (created_at);

alter table kelbo_deal_requests add column created_at timestamptz not null default now();
