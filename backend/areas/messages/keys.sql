create function byte_length(base64 text) returns int
language plpgsql immutable as $$
begin
  return octet_length(decode(base64, 'base64'));
exception when invalid_parameter_value then
  return 0;
end
$$;

-- The keys of phones that aren't revoked.
create function active_device_keys(people uuid[]) returns table (
  id uuid,
  user_id uuid,
  public_encryption_key text,
  algorithm text,
  status text
)
language sql stable as $$
  select key.id, key.user_id, public_encryption_key, algorithm, 'active'
  from ov_device_keys key left join ov_devices device using (user_id, device_id)
  where key.user_id = any (people) and revoked_at is null
$$;

create function ov_crypto_register_device_key(
  p_session_token text, p_device_id text, p_platform text, p_public_key text, p_algorithm text
) returns jsonb
language plpgsql security definer set search_path = public as $$
declare
  me uuid := require_session(p_session_token);
  registered ov_device_keys;
begin
  if p_algorithm <> 'x25519-xsalsa20-poly1305' or byte_length(p_public_key) <> 32 then
    raise exception 'This device key cannot be used.';
  end if;
  -- With each new key, all groups of the person and everybody who writes to them have to make new ones.
  if not exists (
    select from ov_device_keys
    where user_id = me and device_id = p_device_id and public_encryption_key = p_public_key
  ) then
    perform count_use('keys', '10 minutes', '4 hours', me, 'You have changed phones too often. Try again later.');
  end if;
  -- A phone that lost its secret key can't open what was encrypted for the old one.
  delete from ov_device_keys
  where user_id = me and device_id = p_device_id and public_encryption_key <> p_public_key;
  insert into ov_device_keys (user_id, device_id, platform, public_encryption_key, algorithm)
  values (me, p_device_id, p_platform, p_public_key, p_algorithm)
  on conflict (user_id, device_id) do update set platform = excluded.platform
  returning * into registered;
  -- Senders encrypt a key for each phone of a person, so thousands of them would slow everyone
  -- down.
  delete from ov_device_keys where id in (
    select id from ov_device_keys where user_id = me order by created_at desc offset 20
  );
  return to_jsonb(registered) || '{"status": "active"}';
end
$$;

create function members_of(conversation uuid) returns uuid[]
language sql stable as $$
  select array_agg(user_id) from ov_conversation_members
  where conversation_id = conversation and member_status = 'active'
$$;

create function ov_crypto_list_group_member_keys(p_session_token text, p_conversation_id uuid)
returns table (
  id uuid,
  user_id uuid,
  public_encryption_key text,
  algorithm text,
  status text
)
language sql security definer set search_path = public as $$
  select require_participant(p_session_token, p_conversation_id);
  select * from active_device_keys(members_of(p_conversation_id));
$$;

-- 0 when there is none.
create function latest_key_version(conversation uuid, is_active boolean default false) returns int
language sql stable as $$
  select coalesce(max(version), 0) from ov_conversation_keys
  where conversation_id = conversation and (retired_at is null or not is_active)
$$;

create function ov_crypto_get_active_group_key_version(
  p_session_token text, p_conversation_id uuid
) returns int
language sql security definer set search_path = public as $$
  select require_participant(p_session_token, p_conversation_id);
  select latest_key_version(p_conversation_id, true);
$$;

create function ov_crypto_get_latest_group_key_version(
  p_session_token text, p_conversation_id uuid
) returns int
language sql security definer set search_path = public as $$
  select require_participant(p_session_token, p_conversation_id);
  select latest_key_version(p_conversation_id);
$$;

-- Each version is published once. Only if it may be handed on, a phone that has fetched its own
-- envelope, and so knows the key, may add envelopes for phones without one.
create function publish_key(
  me uuid,
  conversation uuid,
  key_version int,
  envelopes jsonb,
  people uuid[],
  may_hand_on boolean default false
) returns void
language plpgsql as $$
declare
  latest int;
begin
  -- Two phones may publish a key at the same time: only one of them becomes this version. The
  -- conversation may be a private discussion.
  perform lock_conversations(array[conversation]);
  perform from ov_seclusions where id = conversation for no key update;
  latest := latest_key_version(conversation);
  if coalesce(jsonb_array_length(envelopes), 0) = 0 or exists (
    select from jsonb_populate_recordset(null::ov_key_envelopes, envelopes) envelope
    where byte_length(nonce) <> 24
      or byte_length(encrypted_key) < 16
      or recipient_device_key_id not in (select id from active_device_keys(people))
      or sender_public_key not in (
        select public_encryption_key from active_device_keys(array[me])
      )
  ) then
    raise exception 'A key is sealed by the own device, for active devices of the members.'
      using errcode = '42501';
  end if;
  if exists (
    select from ov_key_envelopes where conversation_id = conversation and version = key_version
  ) then
    if not may_hand_on or not exists (
      select from ov_key_envelopes envelope
      join active_device_keys(array[me]) mine on mine.id = recipient_device_key_id
      where conversation_id = conversation and version = key_version
        and fetched_at is not null
        and mine.public_encryption_key = envelopes -> 0 ->> 'sender_public_key'
    ) then
      raise exception 'This key version was already published.' using errcode = '42501';
    end if;
  -- Direct conversations start at version 2: phones derive the first key themselves.
  elsif key_version < 1
    or key_version not in (latest, latest + 1) and (latest, key_version) <> (0, 2)
  then
    raise exception 'The next key version is %.', latest + 1;
  end if;
  insert into ov_conversation_keys values (conversation, key_version) on conflict do nothing;
  insert into ov_key_envelopes
  select conversation, key_version, recipient_device_key_id, encrypted_key, nonce, sender_public_key
  from jsonb_populate_recordset(null::ov_key_envelopes, envelopes)
  on conflict do nothing;
end
$$;

-- The people who may read what is written with a version: whoever joined a group after it was retired
-- gets nothing of it. All members, for a version that is yet to come.
create function key_readers(conversation uuid, key_version int) returns uuid[]
language sql stable as $$
  select array_agg(user_id) from ov_conversation_members member
  where conversation_id = conversation and member_status = 'active' and not exists (
    select from ov_conversation_keys key
    join ov_conversations on id = key.conversation_id and type = 'group'
    where key.conversation_id = conversation
      and version = key_version
      and retired_at <= member.joined_at
  )
$$;

create function ov_crypto_publish_group_key(
  p_session_token text, p_conversation_id uuid, p_key_version int, p_envelopes jsonb
) returns void
language sql security definer set search_path = public as $$
  select publish_key(
    require_participant(p_session_token, p_conversation_id),
    p_conversation_id,
    p_key_version,
    p_envelopes,
    key_readers(p_conversation_id, p_key_version),
    true
  )
$$;

create function fetch_envelope(me uuid, conversation uuid, key_version int, device text)
returns jsonb
language sql as $$
  update ov_key_envelopes envelope set fetched_at = coalesce(fetched_at, now())
  from ov_device_keys key
  where key.id = recipient_device_key_id
    and key.user_id = me
    and key.device_id = device
    and conversation_id = conversation
    and version = key_version
  returning jsonb_build_object(
    'recipient_device_key_id', recipient_device_key_id,
    'encrypted_key', encrypted_key,
    'nonce', nonce,
    'sender_public_key', sender_public_key
  )
$$;

create function ov_crypto_get_my_group_envelope(
  p_session_token text, p_conversation_id uuid, p_key_version int, p_device_id text
) returns jsonb
language sql security definer set search_path = public as $$
  select fetch_envelope(
    require_participant(p_session_token, p_conversation_id),
    p_conversation_id,
    p_key_version,
    p_device_id
  )
$$;
