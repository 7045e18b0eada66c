-- "ended": the provider takes nothing on this page any more.
alter table cofra_fundings
  drop constraint cofra_fundings_status_check,
  add constraint cofra_fundings_status_check check (status in ('open', 'failed', 'ended', 'paid')),
  -- When the provider was asked last.
  add asked_at timestamptz;

update cofra_fundings set asked_at = created_at;

alter table cofra_fundings alter asked_at set default now(), alter asked_at set not null;

drop index cofra_fundings_unpaid;
create index cofra_fundings_unanswered on cofra_fundings (asked_at) where status in ('open', 'failed');
