-- The id of the phone that has received a transfer. The person's next phone may ask again.
alter table ov_group_history_transfers add column received_by text;
