-- Files of chats are stored under "chat/" and the conversation's reference. Only people who may
-- write there can add to them.
create policy "shared files belong to who stored them" on storage.objects
  for all using (
    bucket_id in ('chat-media', 'avatars') and owner_id = (select session_user_id())
  ) with check (
    owner_id = (select session_user_id()) and (
      bucket_id = 'avatars'
      or bucket_id = 'chat-media' and name like 'chat/%' and may_type_in(split_part(name, '/', 2))
    )
  );
