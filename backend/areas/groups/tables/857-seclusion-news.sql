-- Whether there is something that this person hasn't seen: a message, or the discussion itself.
alter table ov_seclusion_participants add column has_news boolean not null default false;
