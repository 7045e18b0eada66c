alter table commander_audit_events add column reported_at timestamptz not null default now();
create index commander_audit_events_age on commander_audit_events using brin (reported_at);
-- They name their business and its client, and go with the account of either.
create index commander_audit_events_actor on commander_audit_events ("actorUid");
create index commander_audit_events_client on commander_audit_events ("clientUid");
