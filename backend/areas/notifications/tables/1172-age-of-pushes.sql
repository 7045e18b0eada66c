-- After a day, nobody needs to be woken for it.
alter table waiting_pushes add column created_at timestamptz not null default now();
