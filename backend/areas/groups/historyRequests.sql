-- Gives up transfers that took too long, and deletes their content.
create function expire_history_transfers() returns void
language sql as $$
  update ov_group_history_transfers
  set status = case status when 'ready' then 'expired' else 'unavailable' end,
    payload_ciphertext = null,
    recipient_envelopes = null
  where expires_at <= now() and status in ('pending_source', 'awaiting_upload', 'ready')
$$;

-- Only the server does it. Without arguments, phones could, too.
revoke execute on function expire_history_transfers from public;

-- The id of the phone that a session belongs to.
create function phone_of(session_token text) returns text
language sql stable as $$
  select coalesce(device_id, id::text) from ov_sessions where token_hash = token_hash(session_token)
$$;

-- Whether there are messages from before a member joined that this phone of theirs hasn't received.
create function has_history_gap(membership ov_conversation_members, phone text) returns boolean
language sql stable as $$
  select exists (
    select from ov_messages message
    where conversation_id = membership.conversation_id
      and sent_at < membership.joined_at
      and not metadata @> '{"deleted": true}'
      and not exists (
        select from ov_group_history_requests request
        join ov_group_history_transfers transfer using (id)
        where request.conversation_id = membership.conversation_id
          and requester_user_id = membership.user_id
          and transfer.status = 'consumed'
          and received_by is not distinct from phone
          and is_whole
          and message.sent_at >= from_at and message.sent_at < to_at
      )
  )
$$;

-- Nobody asks again while what they were granted is still on its way.
create function may_request_history(membership ov_conversation_members, phone text) returns boolean
language sql stable as $$
  select has_history_gap(membership, phone) and not exists (
    select from ov_group_history_requests request join ov_group_history_transfers transfer using (id)
    where conversation_id = membership.conversation_id
      and requester_user_id = membership.user_id
      and transfer.status in ('pending_source', 'awaiting_upload', 'ready')
  )
$$;

-- Also answers people who aren't members: their phones say why they can't take part.
create function ov_group_get_membership_state(p_session_token text, p_conversation_id uuid)
returns jsonb
language plpgsql security definer set search_path = public as $$
declare
  me uuid := require_session(p_session_token);
  mine ov_conversation_members;
  latest_request text;
  is_active boolean;
  phone text := phone_of(p_session_token);
begin
  select * into mine from ov_conversation_members
  where conversation_id = p_conversation_id and user_id = me;
  if mine.id is null then
    return (
      select jsonb_build_object(
        'member_status', case invitation_status(invitation)
          when 'rejected' then 'declined' else invitation_status(invitation)
        end,
        'group_active', deleted_at is null,
        'group_role', invitation.proposed_role,
        'can_send', false
      )
      from ov_group_invitations invitation join ov_group_profiles using (conversation_id)
      where conversation_id = p_conversation_id and invited_user_id = me
      order by invitation.created_at desc limit 1
    );
  end if;
  perform expire_history_transfers();
  is_active := mine.member_status = 'active';
  select status into latest_request from ov_group_history_requests
  where conversation_id = p_conversation_id and requester_user_id = me
  order by created_at desc limit 1;
  return (
    select jsonb_build_object(
      'member_status', mine.member_status,
      'group_active', deleted_at is null,
      'group_role', mine.role,
      'joined_at', mine.joined_at,
      'is_creator', created_by_user_id = me,
      'can_send', is_active,
      'has_history_gap', has_history_gap(mine, phone),
      'latest_history_request',
        case when latest_request <> '' then jsonb_build_object('status', latest_request) end,
      'can_request_history',
        is_active and latest_request is distinct from 'pending' and may_request_history(mine, phone),
      'approved_history_ranges', (
        select coalesce(jsonb_agg(jsonb_build_object('from', from_at, 'to', to_at)), '[]')
        from (
          select from_at, to_at from ov_group_history_requests
          where conversation_id = p_conversation_id and requester_user_id = me
            and status = 'approved'
          union all
          select joined_at, left_at from ov_group_past_memberships
          where conversation_id = p_conversation_id and user_id = me
            and joined_at < mine.joined_at
        ) ranges
      )
    )
    from ov_group_profiles where conversation_id = p_conversation_id
  );
end
$$;

create function ov_group_request_history(
  p_session_token text, p_conversation_id uuid, p_requested_from_at timestamptz
) returns void
language plpgsql security definer set search_path = public as $$
declare
  me uuid := require_member(p_session_token, p_conversation_id);
begin
  insert into ov_group_history_requests (conversation_id, requester_user_id, from_at, to_at)
  select conversation_id, me, greatest(p_requested_from_at, profile.created_at), joined_at
  from ov_conversation_members member join ov_group_profiles profile using (conversation_id)
  where conversation_id = p_conversation_id and user_id = me
    and may_request_history(member, phone_of(p_session_token))
    and joined_at > greatest(p_requested_from_at, profile.created_at)
  on conflict do nothing;
  if not exists (
    select from ov_group_history_requests
    where conversation_id = p_conversation_id and requester_user_id = me and status = 'pending'
  ) then
    raise exception 'There is no earlier conversation to ask for.';
  end if;
  perform touch_group(p_conversation_id);
end
$$;

create function ov_group_list_history_requests(p_session_token text, p_conversation_id uuid)
returns table (
  request_id uuid,
  requester_user_id uuid,
  requester_display_name text,
  requester_photo_url text,
  requested_from_at timestamptz,
  requested_to_at timestamptz,
  status text
)
language sql security definer set search_path = public as $$
  select require_manager(p_session_token, p_conversation_id);
  select request.id, person.id, person.display_name, person.photo_url, from_at, to_at,
    request.status
  from ov_group_history_requests request join ov_users person on person.id = requester_user_id
  where conversation_id = p_conversation_id
  order by request.created_at desc;
$$;

create function ov_group_decide_history_request(
  p_session_token text,
  p_request_id uuid,
  p_approve boolean,
  p_approved_from_at timestamptz,
  p_approved_to_at timestamptz,
  p_reason text
) returns void
language plpgsql security definer set search_path = public as $$
declare
  request ov_group_history_requests;
begin
  -- Locked, as another manager may be deciding too.
  select * into request from ov_group_history_requests where id = p_request_id for update;
  if require_manager(p_session_token, request.conversation_id) = request.requester_user_id then
    raise exception 'Another manager has to decide about your own request.' using errcode = '42501';
  elsif request.status <> 'pending' then
    raise exception 'This history request was already decided.';
  end if;
  -- The approval may cover less than was asked for.
  update ov_group_history_requests
  set status = case when p_approve then 'approved' else 'declined' end,
    from_at = greatest(from_at, p_approved_from_at),
    to_at = least(to_at, p_approved_to_at),
    reason = p_reason,
    decided_at = now()
  where id = p_request_id;
  if p_approve then
    insert into ov_group_history_transfers (id) values (p_request_id);
  end if;
  perform touch_group(request.conversation_id);
end
$$;
