create policy "both sides read pictures" on brovik_relay_attachments
  for select using ((select caller_uid()) in (sender_uid, receiver_uid));
create policy "people send them to those they do business with" on brovik_relay_attachments
  for insert with check (
    sender_uid = (select caller_uid())
    and (receiver_uid is null or have_dealings(sender_uid, receiver_uid))
  );
create policy "both sides change their part" on brovik_relay_attachments
  for update using ((select caller_uid()) in (sender_uid, receiver_uid))
  with check (
    (select caller_uid()) = receiver_uid or receiver_uid is null or have_dealings(sender_uid, receiver_uid)
  );

grant insert (
  request_id, order_id, attachment_type, storage_bucket, storage_path, original_name, mime_type,
  size_bytes, sender_uid, receiver_uid, updated_at
), update (
  request_id, order_id, attachment_type, original_name, mime_type, size_bytes, receiver_uid,
  delivered_at, media_saved_at, updated_at
) on brovik_relay_attachments to anon;

-- The file comes first. Others would see it with the order, and give it on with their work.
create function may_add_picture(picture brovik_relay_attachments) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (
    select from storage.objects
    where bucket_id = 'chat-media' and picture.storage_bucket = 'chat-media'
      and name = picture.storage_path and owner_id = session_user_id()
  ) and (picture.order_id is null or may_add_to_order(picture.order_id))
    and (picture.request_id is null or exists (
      select from brovik_job_requests
      where id = picture.request_id and caller_uid() in (sender_uid, receiver_uid)
    ))
$$;

-- The receiver's phone notes when it has a picture, and nobody else.
create function guard_picture() returns trigger
language plpgsql as $$
begin
  if tg_op = 'UPDATE' and caller_uid() is distinct from old.sender_uid then
    old.delivered_at := coalesce(old.delivered_at, new.delivered_at);
    old.media_saved_at := coalesce(old.media_saved_at, new.media_saved_at);
    old.updated_at := now();
    return old;
  end if;
  if not may_add_picture(new) then
    raise exception 'Only those whose request or order it is add pictures to it.';
  end if;
  if tg_op = 'UPDATE' then
    new.sender_uid := old.sender_uid;
    new.delivered_at := old.delivered_at;
    new.media_saved_at := old.media_saved_at;
    new.created_at := old.created_at;
  end if;
  return new;
end
$$;

create trigger guard_picture before insert or update on brovik_relay_attachments
  for each row when (is_written_by_phone()) execute function guard_picture();
