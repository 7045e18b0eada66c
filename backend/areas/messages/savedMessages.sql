create policy "people save for themselves" on saved_messages
  for all using (owner_uid = (select session_user_id()));
