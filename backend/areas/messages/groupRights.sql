create function role_in(conversation uuid, person uuid) returns text
language sql stable as $$
  select role from ov_conversation_members
  where conversation_id = conversation and user_id = person and member_status = 'active'
$$;

-- Every procedure for groups starts with one of these four, which return the caller or refuse.
create function require_participant(p_session_token text, conversation uuid) returns uuid
language plpgsql stable as $$
declare
  me uuid := require_session(p_session_token);
begin
  if role_in(conversation, me) is null then
    raise exception 'Active group membership is required' using errcode = '42501';
  end if;
  return me;
end
$$;

create function require_member(p_session_token text, conversation uuid) returns uuid
language plpgsql stable as $$
begin
  if not exists (select from ov_group_profiles where conversation_id = conversation) then
    raise exception 'This group does not exist.' using errcode = '42501';
  end if;
  return require_participant(p_session_token, conversation);
end
$$;

create function require_manager(p_session_token text, conversation uuid) returns uuid
language plpgsql stable as $$
declare
  me uuid := require_member(p_session_token, conversation);
begin
  if role_in(conversation, me) not in ('owner', 'administrator') then
    raise exception 'Only the Group Owner or an Admin can do this.' using errcode = '42501';
  end if;
  return me;
end
$$;

create function require_owner(p_session_token text, conversation uuid) returns uuid
language plpgsql stable as $$
declare
  me uuid := require_member(p_session_token, conversation);
begin
  if role_in(conversation, me) <> 'owner' then
    raise exception 'Only the Group Owner can do this.' using errcode = '42501';
  end if;
  return me;
end
$$;
