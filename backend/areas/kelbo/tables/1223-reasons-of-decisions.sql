-- Of the office, for businesses without a registration, which has its own: they came with the short form.
alter table kelbo_businesses add column decision_reason text not null default '';
