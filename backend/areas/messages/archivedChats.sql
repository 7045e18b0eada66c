-- The membership says it too, as for groups: phones count from there what is unread.
create function share_archiving() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  update ov_conversation_members member set archived = new.archived
  from ov_conversations conversation
  where conversation.id = member.conversation_id
    and conversation_key = least(new.owner_uid, new.contact_uid) || '_'
      || greatest(new.owner_uid, new.contact_uid)
    and user_id = new.owner_uid
    and member.archived <> new.archived;
  return null;
end
$$;

create trigger share_archiving after insert or update on ov_chat_settings
  for each row execute function share_archiving();
