-- Who may supply a transfer: other members who joined before its first message, or else the one who
-- joined first. A phone that has started is given some time.
create function may_supply(
  member uuid, request ov_group_history_requests, transfer ov_group_history_transfers
) returns boolean
language sql stable as $$
  select transfer.expires_at > now()
    and role_in(request.conversation_id, request.requester_user_id) is not null
    and (
      transfer.status = 'pending_source'
      or transfer.status = 'awaiting_upload' and (
        transfer.source_user_id = member or transfer.claimed_at < now() - interval '2 minutes'
      )
    )
    and member in (
      select user_id from (
        select user_id, joined_at, min(joined_at) over () as first_joined_at
        from ov_conversation_members
        where conversation_id = request.conversation_id
          and member_status = 'active'
          and user_id <> request.requester_user_id
      ) others
      where joined_at <= greatest(
        request.from_at,
        first_joined_at,
        (
          select min(sent_at) from ov_messages
          where conversation_id = request.conversation_id
            and sent_at >= request.from_at and sent_at < request.to_at
        )
      )
    )
$$;

create function ov_group_list_history_transfers_for_source(
  p_session_token text, p_conversation_id uuid
) returns table (
  session_id uuid,
  status text,
  approved_from_at timestamptz,
  approved_to_at timestamptz,
  recipient_display_name text
)
language sql security definer set search_path = public as $$
  select require_member(p_session_token, p_conversation_id);
  select request.id, transfer.status, from_at, to_at, display_name_of(requester_user_id)
  from ov_group_history_requests request join ov_group_history_transfers transfer using (id)
  where conversation_id = p_conversation_id
    and may_supply(user_id_of(p_session_token), request, transfer)
  order by request.decided_at;
$$;

create function ov_group_claim_history_transfer(
  p_session_token text, p_session_id uuid, p_source_device_key_id uuid
) returns jsonb
language plpgsql security definer set search_path = public as $$
declare
  me uuid := require_session(p_session_token);
  recipient uuid;
begin
  select requester_user_id into recipient
  from ov_group_history_requests request join ov_group_history_transfers transfer using (id)
  where id = p_session_id and may_supply(me, request, transfer)
    and p_source_device_key_id in (select key.id from active_device_keys(array[me]) key)
  -- Only one of two members who offer it at the same time supplies it.
  for update of transfer;
  if recipient is null then
    raise exception 'This history transfer is not yours to provide.' using errcode = '42501';
  end if;
  update ov_group_history_transfers
  set status = 'awaiting_upload', source_user_id = me, claimed_at = now()
  where id = p_session_id;
  return jsonb_build_object('recipient_device_keys', (
    select coalesce(jsonb_agg(jsonb_build_object(
      'device_key_id', id, 'public_encryption_key', public_encryption_key
    )), '[]')
    from active_device_keys(array[recipient])
  ));
end
$$;

create function ov_group_upload_history_transfer(
  p_session_token text,
  p_session_id uuid,
  p_payload_ciphertext text,
  p_recipient_envelopes jsonb,
  p_message_count int,
  p_payload_digest text
) returns void
language plpgsql security definer set search_path = public as $$
begin
  update ov_group_history_transfers
  set status = 'ready',
    payload_ciphertext = p_payload_ciphertext,
    recipient_envelopes = p_recipient_envelopes,
    message_count = p_message_count,
    payload_digest = p_payload_digest,
    is_whole = p_message_count >= (
      select count(*) from ov_group_history_requests request join ov_messages using (conversation_id)
      where request.id = p_session_id
        and sent_at >= from_at and sent_at < to_at
        and not metadata @> '{"deleted": true}'
    )
  where id = p_session_id
    and status = 'awaiting_upload'
    and source_user_id = require_member(
      p_session_token, (select conversation_id from ov_group_history_requests where id = p_session_id)
    );
  if not found then
    raise exception 'This history transfer is not yours to provide.' using errcode = '42501';
  end if;
end
$$;

create function ov_group_get_my_history_transfers(p_session_token text, p_conversation_id uuid)
returns table (
  session_id uuid,
  status text,
  source_display_name text,
  payload_ciphertext text,
  recipient_envelopes jsonb,
  range_from_at timestamptz,
  range_to_at timestamptz
)
language sql security definer set search_path = public as $$
  select require_member(p_session_token, p_conversation_id);
  select expire_history_transfers();
  select request.id, transfer.status, display_name_of(source_user_id), payload_ciphertext,
    recipient_envelopes, from_at, to_at
  from ov_group_history_requests request join ov_group_history_transfers transfer using (id)
  where conversation_id = p_conversation_id
    and requester_user_id = user_id_of(p_session_token)
  order by request.decided_at;
$$;

create function ov_group_ack_history_transfer(p_session_token text, p_session_id uuid)
returns void
language sql security definer set search_path = public as $$
  update ov_group_history_transfers transfer
  set status = 'consumed',
    received_by = phone_of(p_session_token),
    payload_ciphertext = null,
    recipient_envelopes = null
  from ov_group_history_requests request
  where transfer.id = p_session_id
    and request.id = p_session_id
    and requester_user_id = require_session(p_session_token)
    and transfer.status = 'ready'
$$;

-- The versions of the group's key that a request's messages are encrypted with.
create function ov_group_history_key_versions_for_request(
  p_session_token text, p_request_id uuid
) returns setof int
language sql stable security definer set search_path = public as $$
  select distinct version
  from ov_group_history_requests request
  join ov_messages using (conversation_id)
  join ov_conversation_keys key using (conversation_id)
  where request.id = p_request_id
    and sent_at >= from_at and sent_at < to_at
    and metadata ->> 'key_version' = version::text
    and require_member(p_session_token, conversation_id) is not null
$$;

-- A package that waits for its recipient still has the message. The members' phones make another one.
create function take_back_packages() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  update ov_group_history_transfers transfer
  set status = 'pending_source', payload_ciphertext = null, recipient_envelopes = null
  from ov_group_history_requests request
  where request.id = transfer.id and transfer.status in ('awaiting_upload', 'ready')
    and conversation_id = new.conversation_id
    and new.sent_at >= from_at and new.sent_at < to_at;
  if found then
    perform touch_group(new.conversation_id);
  end if;
  return null;
end
$$;

create trigger take_back_packages after update on ov_messages
  for each row when (
    new.group_id is not null
    and new.metadata @> '{"deleted": true}' and not old.metadata @> '{"deleted": true}'
  )
  execute function take_back_packages();

create function ov_crypto_add_history_envelope(
  p_session_token text,
  p_request_id uuid,
  p_key_version int,
  p_recipient_device_key_id uuid,
  p_encrypted_key text,
  p_nonce text,
  p_sender_public_key text
) returns void
language plpgsql security definer set search_path = public as $$
declare
  request ov_group_history_requests;
begin
  select * into request from ov_group_history_requests
  where id = p_request_id and status = 'approved';
  if request.id is null then
    raise exception 'This history request was not approved.' using errcode = '42501';
  end if;
  perform publish_key(
    require_member(p_session_token, request.conversation_id),
    request.conversation_id,
    p_key_version,
    jsonb_build_array(jsonb_build_object(
      'recipient_device_key_id', p_recipient_device_key_id,
      'encrypted_key', p_encrypted_key,
      'nonce', p_nonce,
      'sender_public_key', p_sender_public_key
    )),
    array[request.requester_user_id],
    true
  );
end
$$;

create function ov_group_list_my_history_key_versions(
  p_session_token text, p_conversation_id uuid
) returns setof int
language sql stable security definer set search_path = public as $$
  select distinct version from ov_key_envelopes join ov_device_keys key
    on key.id = recipient_device_key_id
  where conversation_id = p_conversation_id
    and user_id = require_member(p_session_token, p_conversation_id)
$$;
