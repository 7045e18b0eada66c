-- Who emptied a message because it was older than a day; null where its author took it back.
alter table ov_deleted_messages add column expired_by uuid;
