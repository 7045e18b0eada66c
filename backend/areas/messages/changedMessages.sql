-- Phones follow their own membership, by which they know when to ask for what was deleted and edited.
create function note_revision(conversation uuid) returns void
language sql as $$
  select lock_conversations(array[conversation]);
  update ov_conversation_members set revised_at = clock_timestamp()
  where conversation_id = conversation and member_status = 'active'
$$;

create function note_edit() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform show_changed_message(new);
  insert into ov_edited_messages (message_id, conversation_id) values (new.id, new.conversation_id)
  on conflict (message_id) do update set edited_at = clock_timestamp();
  perform note_revision(new.conversation_id);
  return null;
end
$$;

create trigger note_edit after update on ov_messages
  for each row when (new.metadata -> 'editedAt' is distinct from old.metadata -> 'editedAt')
  execute function note_edit();

-- Phones also know a message by ids that its author has chosen. They delete what has one of them, and take two
-- messages with the same for one. Nobody may choose that of somebody else's.
create function refuse_taken_id() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  named text[] := array(
    select distinct named.id from (values
      (new.client_message_id), (new.metadata ->> 'local_id'), (new.metadata ->> 'localId'),
      (new.metadata ->> 'client_message_id'), (new.metadata ->> 'clientMessageId'),
      (new.metadata ->> 'server_id'), (new.metadata ->> 'serverId'), (new.metadata ->> 'supabaseId'),
      (new.metadata ->> 'id')
    ) named (id)
    where named.id not in ('', new.id::text)
  );
begin
  -- Most direct messages have no other.
  if named = '{}' then
    return new;
  end if;
  if exists (
    select from ov_messages
    where id = any (array(select as_uuid(id) from unnest(named) id)) and sender_user_id <> new.sender_user_id
  ) or exists (
    select from ov_messages
    where conversation_id = new.conversation_id and client_message_id = any (named)
      and client_message_id <> '' and sender_user_id <> new.sender_user_id
  ) then
    raise exception 'Another message has this id.' using errcode = '42501';
  end if;
  return new;
end
$$;

create trigger refuse_taken_id before insert or update of metadata on ov_messages
  for each row execute function refuse_taken_id();

-- With a message go the description of its file, the copies that people have saved, and what lists of
-- conversations say of it.
create function forget_message() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  delete from ov_attachments where message_id = new.id;
  delete from saved_messages
  where owner_uid in (
      select user_id from ov_conversation_members where conversation_id = new.conversation_id
    )
    and conversation_id = (
      select name_of(conversation) from ov_conversations conversation where id = new.conversation_id
    )
    and message_id in (new.id::text, new.client_message_id);
  perform show_changed_message(new);
  insert into ov_deleted_messages (message_id, conversation_id, expired_by)
  values (
    new.id,
    new.conversation_id,
    case when new.metadata @> '{"expired": true}' then session_user_id() end
  );
  perform note_revision(new.conversation_id);
  return null;
end
$$;

create trigger forget_message after update on ov_messages
  for each row when (
    new.metadata @> '{"deleted": true}' and not old.metadata @> '{"deleted": true}'
  )
  execute function forget_message();

-- How phones name a conversation.
create function name_of(conversation ov_conversations) returns text
language sql immutable as $$
  select case conversation.type
    when 'direct' then conversation.conversation_key else conversation.id::text
  end
$$;

-- By conversation, what was deleted and edited since a phone last asked. Without a time, all that ever
-- was. Some may have been stored only after the last time, but with an earlier one.
create function ov_list_changed_messages(p_session_token text, p_since timestamptz) returns jsonb
language sql security definer set search_path = public as $$
  with mine as materialized (
    select member.*, name_of(conversation) as name
    from ov_conversation_members member
    join ov_conversations conversation on conversation.id = conversation_id
    where user_id = (select require_session(p_session_token))
  ),
  since as (select coalesce(p_since, '-infinity') - interval '1 minute' as time),
  -- Each has the id of its row and the one that its author's phone gave it: copies from another member
  -- have only that.
  deleted as (
    select name, jsonb_agg(known.id) as ids
    from mine
    join ov_deleted_messages gone using (conversation_id)
    join ov_messages message on message.id = gone.message_id
    cross join lateral (values (message.id::text), (client_message_id)) known (id)
    where known.id <> ''
      and expired_by is null
      and deleted_at > (select time from since)
      -- Who has left a group keeps what was written there until then.
      and (
        member_status = 'active' or exists (
          select from ov_group_past_memberships past
          where past.conversation_id = mine.conversation_id
            and past.user_id = mine.user_id
            and sent_at < left_at
        )
      )
    group by name
  ),
  emptied as (
    select name as conversation, expired_by as by, metadata -> 'expiredAt' as at,
      jsonb_agg(message.id) as ids
    from mine
    join ov_deleted_messages gone using (conversation_id)
    join ov_messages message on message.id = gone.message_id
    where expired_by is not null and deleted_at > (select time from since)
    group by name, expired_by, metadata -> 'expiredAt'
  ),
  -- Phones fetch the words only of those that they have.
  edited as (
    select name, jsonb_object_agg(message.id, metadata -> 'editedAt') as times
    from mine
    join ov_edited_messages edit using (conversation_id)
    join ov_messages message on message.id = edit.message_id
    where member_status = 'active'
      and edit.edited_at > (select time from since)
      and not metadata @> '{"deleted": true}'
    group by name
  )
  select jsonb_build_object(
    'asked_at', now(),
    'deleted', (select coalesce(jsonb_object_agg(name, ids), '{}') from deleted),
    'emptied', (select coalesce(jsonb_agg(emptied), '[]') from emptied),
    'edited', (select coalesce(jsonb_object_agg(name, times), '{}') from edited)
  )
$$;
