-- The phone of whoever is called loads these texts whole.
alter table ov_calls add constraint "short texts"
  check (length(concat(call_id, room_name, to_name, termination_reason, metadata)) <= 20000);
