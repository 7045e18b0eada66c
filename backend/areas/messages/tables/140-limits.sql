-- Other people's phones load these texts whole.
alter table ov_messages add constraint "short texts beside the content"
  check (length(concat(message_type, client_message_id, reply_to_external_id)) <= 1000);

alter table typing add constraint "short texts"
  check (length(concat(conversation_id, activity_type)) <= 200);

alter table ov_chat_settings add constraint "short texts"
  check (length(concat(conversation_id, disappearing_messages, theme)) <= 500);

alter table ov_group_profiles add constraint "short texts"
  check (length(concat(group_type, group_image_url, creation_token, charter)) <= 20000);

alter table ov_group_invitations add constraint "short texts"
  check (length(concat(message, reason)) <= 1000);

-- The invited person's phone rings once for each invitation.
alter table ov_group_invitations add column announced_at timestamptz;
