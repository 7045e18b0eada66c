-- The keys of direct conversations that this phone knows and other phones of the two people lack,
-- latest conversation first. Phones hand them on, since nobody else can open them.
create function ov_crypto_list_waiting_phones(p_session_token text, p_device_id text)
returns table (conversation_id uuid, conversation_key text, version int, phones jsonb)
language sql security definer set search_path = public as $$
  select conversation.id, conversation.conversation_key, mine.version, jsonb_agg(to_jsonb(phone))
  from ov_device_keys own
  join ov_key_envelopes mine on recipient_device_key_id = own.id and fetched_at is not null
  join ov_conversations conversation
    on conversation.id = mine.conversation_id and type = 'direct'
  cross join lateral active_device_keys(
    array[own.user_id, counterpart_in(conversation.conversation_key, own.user_id)::uuid]
  ) phone
  where own.user_id = require_session(p_session_token)
    and own.device_id = p_device_id
    and not exists (
      select from ov_key_envelopes theirs
      where theirs.conversation_id = mine.conversation_id
        and theirs.version = mine.version
        and theirs.recipient_device_key_id = phone.id
    )
  group by conversation.id, mine.version
  order by last_message_at desc nulls last, mine.version desc
  limit 100
$$;

-- The same for groups and their private discussions, as far as the phones' owners may read there.
create function ov_crypto_list_waiting_group_phones(p_session_token text, p_device_id text)
returns table (conversation_id uuid, is_seclusion boolean, version int, phones jsonb)
language sql security definer set search_path = public as $$
  -- First the groups alone: there may be thousands of direct conversations.
  with mine as materialized (
    select own.user_id, envelope.conversation_id, version, seclusion.id as seclusion_id
    from ov_device_keys own
    join ov_key_envelopes envelope on recipient_device_key_id = own.id and fetched_at is not null
    left join ov_seclusions seclusion on seclusion.id = envelope.conversation_id
    left join ov_group_profiles profile on profile.conversation_id = envelope.conversation_id
    where own.user_id = require_session(p_session_token)
      and own.device_id = p_device_id
      and coalesce(seclusion.conversation_id, profile.conversation_id) is not null
  )
  select conversation_id, seclusion_id is not null, version, jsonb_agg(to_jsonb(phone))
  from mine
  cross join lateral (
    select case
      when seclusion_id is null then key_readers(conversation_id, version)
      else secluded_people(seclusion_id)
    end as people
  ) readers
  cross join lateral active_device_keys(people) phone
  where mine.user_id = any (people)
    and not exists (
      select from ov_key_envelopes theirs
      where theirs.conversation_id = mine.conversation_id
        and theirs.version = mine.version
        and theirs.recipient_device_key_id = phone.id
    )
  group by conversation_id, seclusion_id, version
  order by version desc
  limit 100
$$;

-- Tells the phones of both people, which follow their own memberships.
create function announce_phone_to_contacts() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  conversations uuid[] := array(
    select id from ov_conversations
    where type = 'direct' and direct_participants(conversation_key) @> array[new.user_id]
  );
begin
  perform lock_conversations(conversations);
  update ov_conversation_members set members_changed_at = now()
  where conversation_id = any (conversations);
  return null;
end
$$;

create trigger announce_phone_to_contacts after insert on ov_device_keys
  for each row execute function announce_phone_to_contacts();
