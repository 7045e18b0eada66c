alter publication supabase_realtime add table ov_seclusion_participants;

-- Whoever is excluded has no row, and so learns nothing.
create policy "people see that they take part" on ov_seclusion_participants
  for select using (user_id = (select session_user_id()));

-- The discussion's people who are still in the group.
create function secluded_people(seclusion uuid) returns uuid[]
language sql stable as $$
  select array_agg(participant.user_id)
  from ov_seclusion_participants participant join ov_seclusions on id = seclusion_id
  where id = seclusion and role_in(conversation_id, participant.user_id) is not null
$$;

create function require_secluded(p_session_token text, seclusion uuid) returns uuid
language plpgsql stable as $$
declare
  me uuid := require_session(p_session_token);
begin
  if me <> all (coalesce(secluded_people(seclusion), '{}')) then
    raise exception 'This private discussion is not open to you.' using errcode = '42501';
  end if;
  return me;
end
$$;

create function ov_group_create_seclusion(
  p_session_token text,
  p_parent_conversation_id uuid,
  p_excluded_user_ids uuid[],
  p_title text,
  p_purpose text
) returns uuid
language plpgsql security definer set search_path = public as $$
declare
  me uuid := require_manager(p_session_token, p_parent_conversation_id);
  seclusion uuid;
begin
  if me = any (p_excluded_user_ids) then
    raise exception 'You cannot exclude yourself from the discussion.';
  end if;
  insert into ov_seclusions (conversation_id, title, purpose, created_by_user_id)
  values (p_parent_conversation_id, coalesce(p_title, 'Seclusion Discussion'), p_purpose, me)
  returning id into seclusion;
  insert into ov_seclusion_participants (seclusion_id, user_id, has_news)
  select seclusion, member, member <> me from unnest(members_of(p_parent_conversation_id)) member
  where member <> all (p_excluded_user_ids);
  return seclusion;
end
$$;

create function ov_group_list_my_seclusions(p_session_token text, p_parent_conversation_id uuid)
returns table (session_id uuid, title text, status text, has_news boolean)
language sql security definer set search_path = public as $$
  select require_member(p_session_token, p_parent_conversation_id);
  select seclusion.id, seclusion.title, seclusion.status, has_news
  from ov_seclusions seclusion join ov_seclusion_participants on seclusion_id = seclusion.id
  where conversation_id = p_parent_conversation_id and user_id = user_id_of(p_session_token)
  order by seclusion.created_at desc;
$$;

-- The groups in whose private discussions something is new for the person.
create function ov_group_list_private_news(p_session_token text) returns setof uuid
language sql stable security definer set search_path = public as $$
  select distinct conversation_id
  from ov_seclusion_participants join ov_seclusions seclusion on seclusion.id = seclusion_id
  where user_id = require_session(p_session_token) and has_news
    and role_in(conversation_id, user_id) is not null
$$;

create function ov_group_get_seclusion_participants(p_session_token text, p_session_id uuid)
returns table (user_id uuid, display_name text, photo_url text)
language sql security definer set search_path = public as $$
  select require_secluded(p_session_token, p_session_id);
  select id, display_name, photo_url from ov_users where id = any (secluded_people(p_session_id));
$$;

create function ov_crypto_list_seclusion_member_keys(p_session_token text, p_session_id uuid)
returns table (
  id uuid,
  user_id uuid,
  public_encryption_key text,
  algorithm text,
  status text
)
language sql security definer set search_path = public as $$
  select require_secluded(p_session_token, p_session_id);
  select * from active_device_keys(secluded_people(p_session_id));
$$;

create function ov_crypto_get_active_seclusion_key_version(
  p_session_token text, p_session_id uuid
) returns int
language sql security definer set search_path = public as $$
  select require_secluded(p_session_token, p_session_id);
  select latest_key_version(p_session_id, true);
$$;

create function ov_crypto_publish_seclusion_key(
  p_session_token text, p_session_id uuid, p_key_version int, p_envelopes jsonb
) returns void
language sql security definer set search_path = public as $$
  select publish_key(
    require_secluded(p_session_token, p_session_id),
    p_session_id,
    p_key_version,
    p_envelopes,
    secluded_people(p_session_id),
    true
  )
$$;

create function ov_crypto_get_my_seclusion_envelope(
  p_session_token text, p_session_id uuid, p_key_version int, p_device_id text
) returns jsonb
language sql security definer set search_path = public as $$
  select fetch_envelope(
    require_secluded(p_session_token, p_session_id), p_session_id, p_key_version, p_device_id
  )
$$;

create function ov_group_send_seclusion_message(
  p_session_token text,
  p_session_id uuid,
  p_client_message_id text,
  p_message_type text,
  p_encrypted_text text,
  p_key_version int,
  p_reply_to_message_id text,
  p_metadata jsonb
) returns ov_seclusion_messages
language plpgsql security definer set search_path = public as $$
declare
  me uuid := require_secluded(p_session_token, p_session_id);
  message ov_seclusion_messages;
begin
  if (select status from ov_seclusions where id = p_session_id) <> 'active' then
    raise exception 'This Seclusion Discussion is closed. The main Group continues normally.';
  end if;
  insert into ov_seclusion_messages (
    seclusion_id, sender_user_id, client_message_id, message_type, encrypted_text, key_version,
    reply_to_message_id, metadata
  )
  values (
    p_session_id, me, p_client_message_id, p_message_type, p_encrypted_text, p_key_version,
    p_reply_to_message_id, p_metadata
  )
  on conflict do nothing;
  if found then
    update ov_seclusion_participants set has_news = true
    where seclusion_id = p_session_id and user_id <> me and not has_news;
  end if;
  select * into message from ov_seclusion_messages
  where seclusion_id = p_session_id
    and sender_user_id = me
    and client_message_id = p_client_message_id;
  return message;
end
$$;

create function ov_group_list_seclusion_messages(
  p_session_token text, p_session_id uuid, p_before timestamptz, p_limit int
) returns setof ov_seclusion_messages
language sql security definer set search_path = public as $$
  select require_secluded(p_session_token, p_session_id);
  select * from ov_seclusion_messages
  where seclusion_id = p_session_id and sent_at < coalesce(p_before, 'infinity')
  order by sent_at desc
  limit p_limit;
$$;

create function ov_group_mark_seclusion_delivered(
  p_session_token text, p_message_id uuid, p_delivered_at timestamptz
) returns void
language sql security definer set search_path = public as $$
  update ov_seclusion_participants participant set delivered_at = p_delivered_at
  from ov_seclusion_messages message
  where message.id = p_message_id
    and participant.seclusion_id = message.seclusion_id
    and user_id = require_secluded(p_session_token, message.seclusion_id)
$$;

create function ov_group_mark_seclusion_read(
  p_session_token text, p_session_id uuid, p_read_at timestamptz
) returns void
language sql security definer set search_path = public as $$
  update ov_seclusion_participants set read_at = p_read_at, has_news = false
  where seclusion_id = p_session_id
    and user_id = require_secluded(p_session_token, p_session_id)
$$;

create function ov_group_close_seclusion(p_session_token text, p_session_id uuid) returns void
language plpgsql security definer set search_path = public as $$
declare
  me uuid := require_secluded(p_session_token, p_session_id);
  seclusion ov_seclusions;
begin
  select * into seclusion from ov_seclusions where id = p_session_id;
  if me <> seclusion.created_by_user_id then
    perform require_manager(p_session_token, seclusion.conversation_id);
  end if;
  update ov_seclusions set status = 'closed' where id = p_session_id;
end
$$;
