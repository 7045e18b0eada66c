-- Whether the phone that supplied a transfer had every message of its range.
alter table ov_group_history_transfers add column is_whole boolean not null default true;
