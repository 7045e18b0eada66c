create policy "people save for themselves" on saved_messages
  for all using (owner_uid = (select session_user_id()));

grant insert (owner_uid, conversation_id, message_id, message, saved_at, updated_at),
  update (message, saved_at, updated_at)
  on saved_messages to anon;
