alter publication supabase_realtime add table ov_deleted_messages;

-- Also of messages from before somebody joined: another member may have handed them on.
create policy "members of the conversation" on ov_deleted_messages
  for select using (conversation_id in (select conversation_id from my_memberships()));

-- With a message go the description of its file, the copies that people have saved, and what lists of
-- conversations say of it. Phones let messages expire by themselves.
create function forget_message() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  delete from ov_attachments where message_id = new.id;
  delete from saved_messages
  where owner_uid in (
      select user_id from ov_conversation_members where conversation_id = new.conversation_id
    )
    and message_id in (new.id::text, new.client_message_id);
  if not exists (
    select from ov_messages where conversation_id = new.conversation_id and sent_at > new.sent_at
  ) then
    perform show_last_message(new.conversation_id);
  end if;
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

-- By conversation, as phones name it. Without a time, all that were ever deleted. Each has the id of its
-- row and the one that its author's phone gave it: copies from another member have only that.
create function ov_list_deleted_messages(p_session_token text, p_since timestamptz) returns jsonb
language sql security definer set search_path = public as $$
  select jsonb_build_object('asked_at', now(), 'deleted', coalesce(jsonb_object_agg(name, ids), '{}'))
  from (
    select
      case type when 'direct' then conversation_key else conversation.id::text end as name,
      jsonb_agg(known.id) as ids
    from ov_conversation_members mine
    join ov_conversations conversation on conversation.id = mine.conversation_id
    join ov_deleted_messages gone on gone.conversation_id = conversation.id
    join ov_messages message on message.id = gone.message_id
    cross join lateral (values (message.id::text), (client_message_id)) known (id)
    where mine.user_id = (select require_session(p_session_token))
      and known.id <> ''
      -- Some may have been stored only after the last time, but with an earlier one.
      and deleted_at > coalesce(p_since, '-infinity') - interval '1 minute'
      -- Who has left a group keeps what was written there until then.
      and (
        member_status = 'active' or exists (
          select from ov_group_past_memberships past
          where past.conversation_id = conversation.id
            and past.user_id = mine.user_id
            and sent_at < left_at
        )
      )
    group by conversation.id
  ) conversations
$$;
