alter publication supabase_realtime add table ov_deleted_messages;

create policy "who had the message" on ov_deleted_messages
  for select using (message_id in (select id from ov_messages));

-- With a message, the description of its file goes too. Phones let messages expire by themselves.
create function forget_message() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  delete from ov_attachments where message_id = new.id;
  if not new.metadata @> '{"expired": true}' then
    insert into ov_deleted_messages (message_id, conversation_id) values (new.id, new.conversation_id);
  end if;
  return null;
end
$$;

create trigger forget_message after update on ov_messages
  for each row when (
    new.metadata @> '{"deleted": true}' and not old.metadata @> '{"deleted": true}'
  )
  execute function forget_message();

-- By conversation, as phones name it. Without a time, all that were ever deleted.
create function ov_list_deleted_messages(p_session_token text, p_since timestamptz) returns jsonb
language sql security definer set search_path = public as $$
  select jsonb_build_object('asked_at', now(), 'deleted', coalesce(jsonb_object_agg(name, ids), '{}'))
  from (
    select
      case type when 'direct' then conversation_key else conversation.id::text end as name,
      jsonb_agg(message_id) as ids
    from ov_conversation_members mine
    join ov_conversations conversation on conversation.id = mine.conversation_id
    join ov_deleted_messages gone on gone.conversation_id = conversation.id
    where user_id = (select require_session(p_session_token)) and member_status = 'active'
      -- Some may have been stored only after the last time, but with an earlier one.
      and deleted_at > coalesce(p_since, '-infinity') - interval '1 minute'
    group by conversation.id
  ) conversations
$$;
