-- Other members' phones load these texts whole.
alter table ov_group_events add constraint "short texts" check (length(reason) <= 1000);

alter table ov_group_history_requests add constraint "short texts" check (length(reason) <= 1000);

alter table ov_group_announcements add constraint "short texts"
  check (length(concat(title, content, priority)) <= 20000);

alter table ov_group_responsibilities add constraint "short texts"
  check (length(concat(title, description, assigned_team_name, priority)) <= 20000);

alter table ov_seclusions add constraint "short texts"
  check (length(concat(title, purpose)) <= 1000);

alter table ov_seclusion_messages add constraint "a message has an end" check (
  length(
    concat(client_message_id, message_type, encrypted_text, reply_to_message_id, metadata)
  ) <= 4000000
);
