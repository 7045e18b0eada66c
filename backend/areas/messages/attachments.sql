-- Whoever can read a message can read what is known of its file.
create policy "readers of the message" on ov_attachments
  for select using (exists (select from ov_messages where id = message_id));

create policy "the sender describes the file" on ov_attachments
  for insert with check (
    exists (
      select from ov_messages
      where id = message_id and sender_user_id = (select session_user_id())
    )
  );

grant insert (
  message_id, storage_path, storage_bucket, original_name, mime_type, size_bytes
) on ov_attachments to anon;
