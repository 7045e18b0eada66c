create policy "people keep their own settings" on ov_chat_settings
  for all using (owner_uid = (select session_user_id()));

grant insert (
  owner_uid, contact_uid, conversation_id, muted, archived, blocked, disappearing_messages, theme,
  updated_at
), update (
  conversation_id, muted, archived, blocked, disappearing_messages, theme, updated_at
) on ov_chat_settings to anon;

-- Both phones read here whether messages disappear. Nobody may empty the chat of somebody who has
-- blocked or left them.
create function share_disappearing_messages() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  update ov_conversations
  set metadata = jsonb_set(
    metadata || jsonb_build_object(
      'disappearingMessages', coalesce(metadata -> 'disappearingMessages', '{}')
    ),
    array['disappearingMessages', new.owner_uid::text],
    coalesce(to_jsonb(new.disappearing_messages), 'null')
  )
  where conversation_key = direct_key(new.owner_uid, new.contact_uid)
    and metadata -> 'disappearingMessages' ->> new.owner_uid::text
      is distinct from new.disappearing_messages;
  if found and not may_write_to(new.owner_uid, new.contact_uid) then
    raise exception 'Messages can disappear only while the two are in contact.' using errcode = '42501';
  end if;
  return null;
end
$$;

create trigger share_disappearing_messages after insert or update on ov_chat_settings
  for each row execute function share_disappearing_messages();

-- Archives the membership, too, as for groups: phones count from there what is unread.
create function share_archiving() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  update ov_conversation_members member set archived = new.archived
  from ov_conversations conversation
  where conversation.id = member.conversation_id
    and conversation_key = direct_key(new.owner_uid, new.contact_uid)
    and user_id = new.owner_uid
    and member.archived <> new.archived;
  return null;
end
$$;

create trigger share_archiving after insert or update on ov_chat_settings
  for each row execute function share_archiving();
