create function ov_group_send_message(
  p_session_token text,
  p_conversation_id uuid,
  p_client_message_id text,
  p_encrypted_text text,
  p_message_type text,
  p_key_version int,
  p_metadata jsonb,
  p_reply_to_message_id text
) returns ov_messages
language plpgsql security definer set search_path = public as $$
declare
  me uuid := require_member(p_session_token, p_conversation_id);
  answered uuid;
  is_retired boolean;
  message ov_messages;
begin
  -- A phone that got no answer sends it again, perhaps while the first request still runs.
  perform pg_advisory_xact_lock(hashtext(p_client_message_id));
  select * into message from ov_messages
  where conversation_id = p_conversation_id
    and sender_user_id = me
    and client_message_id = p_client_message_id;
  if message.id is not null then
    return message;
  end if;
  -- Locked, so that nobody leaves with the key while something is written with it.
  perform lock_conversations(array[p_conversation_id]);
  select retired_at is not null into is_retired from ov_conversation_keys
  where conversation_id = p_conversation_id and version = p_key_version;
  if coalesce(p_encrypted_text, '') = '' or is_retired is null then
    raise exception 'A group message has to be encrypted with a key of the group.';
  elsif is_retired then
    -- The phone encrypts the message again.
    raise exception 'The members of this group have changed, and with them its key.'
      using errcode = '55000';
  end if;
  select id into answered from ov_messages
  where id = as_uuid(p_reply_to_message_id) and conversation_id = p_conversation_id;
  insert into ov_messages (
    conversation_id, group_id, sender_user_id, client_message_id, encrypted_text, message_type,
    metadata, reply_to_message_id, reply_to_external_id
  )
  values (
    p_conversation_id, p_conversation_id, me, p_client_message_id, p_encrypted_text,
    p_message_type,
    without_marks(p_metadata) || jsonb_build_object('key_version', p_key_version),
    answered, case when answered is null then p_reply_to_message_id end
  )
  returning * into message;
  insert into ov_message_receipts (message_id, user_id, conversation_id)
  select message.id, member, p_conversation_id
  from unnest(members_of(p_conversation_id)) member where member <> me;
  return message;
end
$$;

create function ov_group_list_messages(
  p_session_token text, p_conversation_id uuid, p_before timestamptz, p_limit int
) returns setof ov_messages
language sql security definer set search_path = public as $$
  select require_member(p_session_token, p_conversation_id);
  select message.* from ov_messages message
  join ov_conversation_members mine using (conversation_id)
  where conversation_id = p_conversation_id
    and mine.user_id = user_id_of(p_session_token)
    and message.sent_at >= mine.joined_at
    and message.sent_at < coalesce(p_before, 'infinity')
  order by message.sent_at desc
  limit p_limit;
$$;

create function ov_group_unsend_message(p_session_token text, p_message_id uuid) returns void
language plpgsql security definer set search_path = public as $$
declare
  message ov_messages;
begin
  -- The request that brings it may still be under way.
  perform pg_advisory_xact_lock(hashtext(p_message_id::text));
  select * into message from ov_messages where id = p_message_id;
  if message.id is null then
    -- A phone that got no answer knows a message only by the id that it has given it itself.
    select sent.* into message
    from ov_conversation_members mine
    join ov_messages sent using (conversation_id)
    where mine.user_id = require_session(p_session_token)
      and sent.sender_user_id = mine.user_id
      and sent.client_message_id = p_message_id::text;
  end if;
  if message.sender_user_id is distinct from
    require_member(p_session_token, message.conversation_id)
  then
    raise exception 'Only its author can unsend a message.' using errcode = '42501';
  end if;
  update ov_messages
  set body = '', encrypted_text = null, rich_text = '', metadata = metadata || no_content()
  where id = message.id;
end
$$;

-- The own reaction and star of a message from before the person joined. Another member has handed it on,
-- under the id that its author's phone gave it: of the row they may read nothing.
create function ov_group_mark_past_message(
  p_session_token text, p_conversation_id uuid, p_message_id text, p_marks jsonb
) returns void
language sql security definer set search_path = public as $$
  update ov_messages
  set metadata = with_own_marks(
    metadata, p_marks, require_member(p_session_token, p_conversation_id)::text
  )
  where conversation_id = p_conversation_id
    and (id = as_uuid(p_message_id) or client_message_id = p_message_id)
$$;

create function ov_group_set_typing(
  p_session_token text, p_conversation_id uuid, p_typing_at bigint
) returns void
language sql security definer set search_path = public as $$
  insert into typing (conversation_id, user_id, is_typing, activity_type, expires_at)
  values (
    p_conversation_id,
    require_member(p_session_token, p_conversation_id),
    p_typing_at > 0,
    case when p_typing_at > 0 then 'typing' else 'idle' end,
    case when p_typing_at > 0 then now() + interval '6 seconds' else now() end
  )
  on conflict (conversation_id, user_id) do update
  set is_typing = excluded.is_typing,
    activity_type = excluded.activity_type,
    expires_at = excluded.expires_at,
    updated_at = now()
$$;

create function ov_group_list_typing(p_session_token text, p_conversation_id uuid)
returns table (display_name text, expires_at timestamptz)
language sql security definer set search_path = public as $$
  select require_member(p_session_token, p_conversation_id);
  select display_name_of(user_id), expires_at from typing
  where conversation_id = p_conversation_id::text
    and user_id <> user_id_of(p_session_token)
    and is_typing
    and expires_at > now();
$$;

create function ov_group_resolve_mentions(
  p_session_token text, p_conversation_id uuid, p_tokens text[]
) returns table (token text, mention_kind text, user_id uuid)
language sql security definer set search_path = public as $$
  select require_member(p_session_token, p_conversation_id);
  select token, 'everyone', null::uuid from unnest(p_tokens) token
  where lower(token) = '@everyone'
  union all
  select token, 'member', person.id
  from unnest(p_tokens) token
  join ov_users person on lower(token) = '@' || lower(trim(person.display_name))
  where person.id = any (members_of(p_conversation_id));
$$;

create function ov_group_authorize_attachment(p_session_token text, p_conversation_id uuid)
returns void
language sql stable security definer set search_path = public as $$
  select require_member(p_session_token, p_conversation_id)
$$;
