-- Everyone owns one entry of the reactions and of the stars. Phones send all of them back, perhaps
-- from an old copy.
create function with_own_marks(stored jsonb, given jsonb, me text) returns jsonb
language sql immutable as $$
  select stored
    || case
      when given -> 'reactions' ? me then jsonb_build_object(
        'reactions',
        coalesce(stored -> 'reactions', '{}')
          || jsonb_build_object(me, given -> 'reactions' -> me)
      )
      else '{}'
    end
    || case
      when given -> 'starredBy' ? me and not coalesce(stored -> 'starredBy' ? me, false)
      then jsonb_build_object(
        'starredBy', coalesce(stored -> 'starredBy', '[]') || to_jsonb(me)
      )
      else '{}'
    end
$$;

-- The metadata without reactions and stars, which a sender must not set for others.
create function without_marks(metadata jsonb) returns jsonb
language sql immutable as $$
  -- Phones repeat the encrypted text, which has a column of its own: readers would load it three times.
  select metadata - '{reactions, starredBy, encryptedText, encrypted_text}'::text[]
$$;

-- A deleted message's content, under all the names that phones read.
create function no_content() returns jsonb
language sql immutable as $$
  select '{
    "deleted": true, "text": "", "plainText": "", "plain_text": "", "richText": "",
    "rich_text": "", "caption": "", "encryptedText": null, "encrypted_text": null,
    "imageUrl": null, "image_url": null, "videoUrl": null, "video_url": null, "audioUrl": null,
    "audio_url": null, "mediaUrl": null, "media_url": null, "fileUrl": null, "file_url": null,
    "mediaName": null, "media_name": null, "originalName": null, "original_name": null,
    "mediaMime": null, "media_mime": null, "mediaSize": null, "media_size": null,
    "storagePath": null, "storage_path": null, "sealed_file": null
  }'::jsonb
$$;

create function messages_disappear(conversation_id uuid) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (
    select from ov_conversations conversation,
      jsonb_each_text(metadata -> 'disappearingMessages') setting
    where conversation.id = conversation_id and setting.value = '24h'
  )
$$;

revoke delete on ov_messages from anon, authenticated;

-- Group members read only what was written since they joined.
create policy "participants" on ov_messages
  for all using (
    case
      when group_id is null then (select session_user_id()) in (sender_user_id, receiver_user_id)
      else exists (
        select from my_memberships() mine
        where mine.conversation_id = group_id and mine.since <= ov_messages.created_at
      )
    end
  );

grant insert (
  id, conversation_id, sender_user_id, client_message_id, encrypted_text, rich_text, body,
  message_type, reply_to_message_id, reply_to_external_id, metadata, sent_at
), update (
  encrypted_text, rich_text, body, message_type, metadata, media_saved_at
) on ov_messages to anon;

-- What clients also read in the metadata, though it is in the row: phones needn't send it twice.
create function repeated_fields(message ov_messages) returns jsonb
language sql stable as $$
  select jsonb_build_object(
    'id', message.id, 'local_id', message.id, 'conversation_id', message.conversation_id,
    'sender', message.sender_user_id, 'sender_user_id', message.sender_user_id,
    'senderOvUserId', message.sender_user_id, 'receiver_user_id', message.receiver_user_id,
    'receiverOvUserId', message.receiver_user_id, 'type', message.message_type,
    'message_type', message.message_type, 'text', '', 'plain_text', '',
    'conversation_key', direct_key(message.sender_user_id, message.receiver_user_id),
    'caption', '', 'status', 'sent', 'failed', false, 'ts', time, 'sent_at', time
  )
  from floor(extract(epoch from message.sent_at) * 1000) time
$$;

create function check_direct_message() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  me uuid := session_user_id();
  people uuid[];
begin
  -- A message sent again keeps its first row, whatever has changed since.
  if exists (select from ov_messages where id = new.id and sender_user_id = me) then
    return new;
  end if;
  select direct_participants(conversation_key) into people
  from ov_conversations where id = new.conversation_id and type = 'direct';
  if new.sender_user_id is distinct from me or me <> all (coalesce(people, '{}')) then
    raise exception 'You can write only as yourself, in your own conversations.'
      using errcode = '42501';
  end if;
  new.receiver_user_id := (array_remove(people, me))[1];
  if not may_write_to(me, new.receiver_user_id) then
    raise exception 'Messaging is unavailable for this relationship.' using errcode = '42501';
  end if;
  -- Phones place a message that waited up to a minute back. Further back nobody would notice it, and
  -- it could change what seems to have been said.
  if new.sent_at not between now() - interval '2 minutes' and now() + interval '1 minute' then
    new.sent_at := clock_timestamp();
  end if;
  new.metadata := '{"key_version": 1}' || repeated_fields(new) || without_marks(new.metadata);
  return new;
end
$$;

create trigger check_direct_message before insert on ov_messages
  for each row when (current_user = 'anon') execute function check_direct_message();

-- A new text under an old message says so, whatever its phone says. Phones keep the words that were edited
-- last, so the time only goes on.
create function marked_as_edited(stored jsonb, written jsonb) returns jsonb
language sql stable as $$
  select written || jsonb_build_object('edited', true, 'editedAt', time, 'edited_at', time)
  from (
    select case
      when given > coalesce(known, 0) and given < present + 60000 then given
      else greatest(present, known + 1)
    end as time
    from (
      select as_number(stored ->> 'editedAt') as known, as_number(written ->> 'editedAt') as given,
        floor(extract(epoch from now()) * 1000) as present
    ) times
  ) decided
$$;

create function guard_message() returns trigger
language plpgsql as $$
declare
  me uuid := session_user_id();
  -- People who may not write to each other must not do so by editing old messages either.
  may_write boolean := old.group_id is not null
    or may_write_to(me, (array_remove(array[old.sender_user_id, old.receiver_user_id], me))[1]);
  marked jsonb := with_own_marks(
    old.metadata, new.metadata - case when may_write then '' else 'reactions' end, me::text
  );
  content_changes boolean := (new.body, new.encrypted_text, new.rich_text, new.message_type)
    is distinct from (old.body, old.encrypted_text, old.rich_text, old.message_type);
  written jsonb;
begin
  if old.metadata @> '{"deleted": true}' then
    -- A phone with an old copy must not undo a deletion.
    new.body := old.body;
    new.encrypted_text := old.encrypted_text;
    new.rich_text := old.rich_text;
    new.message_type := old.message_type;
    new.metadata := marked;
  elsif old.sender_user_id = me and may_write then
    written := marked || without_marks(new.metadata);
    new.metadata := case
      when new.metadata @> '{"deleted": true}' then written || no_content()
      when content_changes or written <> marked then marked_as_edited(old.metadata, written)
      else written
    end;
  elsif new.metadata @> '{"expired": true}'
    and may_write
    and old.sent_at < now() - interval '24 hours'
    and messages_disappear(old.conversation_id)
  then
    new.body := '';
    new.encrypted_text := null;
    new.rich_text := '';
    new.message_type := old.message_type;
    new.metadata := marked || no_content() || jsonb_build_object(
      'expired', true,
      'expiredAt', new.metadata -> 'expiredAt',
      'expired_at', new.metadata -> 'expired_at'
    );
  elsif content_changes then
    raise exception 'Only its author can change a message, as long as the two are in contact.'
      using errcode = '42501';
  else
    new.metadata := marked;
  end if;
  return new;
end
$$;

create trigger guard_message before update on ov_messages
  for each row when (current_user = 'anon') execute function guard_message();
