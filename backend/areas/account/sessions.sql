-- Null if the text isn't an id.
create function as_uuid(reference text) returns uuid
language sql immutable as $$
  select case
    when reference ~* '^[0-9a-f]{8}-([0-9a-f]{4}-){3}[0-9a-f]{12}$' then reference::uuid
  end
$$;

create function token_hash(token text) returns bytea
language sql immutable as $$ select sha256(convert_to(trim(token), 'UTF8')) $$;

-- "phone", "tablet", "browser" …
create function device_class(device ov_devices) returns text
language sql immutable as $$ select coalesce(lower(device.context ->> 'deviceClass'), 'phone') $$;

-- The owner of a valid session, or null. In plpgsql, as every row policy calls it: it is planned
-- once only, unlike SQL.
create function user_id_of(session_token text) returns uuid
language plpgsql stable security definer set search_path = public as $$
begin
  return (
    select session.user_id
    from ov_sessions session
    left join ov_devices device using (user_id, device_id)
    where session.token_hash = token_hash(session_token)
      and session.ended_at is null
      and session.expires_at > now()
      and device.revoked_at is null
  );
end
$$;

-- For procedures with the session as an argument.
create function require_session(p_session_token text) returns uuid
language plpgsql stable as $$
declare
  owner_id uuid := user_id_of(p_session_token);
begin
  if owner_id is null then
    raise exception 'An authenticated Orvanta OS session is required.' using errcode = '28000';
  end if;
  return owner_id;
end
$$;

-- The caller, for procedures that also get the caller's id: it must be their own.
create function require_own_id(claimed uuid) returns uuid
language plpgsql stable as $$
begin
  if claimed is null or claimed is distinct from session_user_id() then
    raise exception 'Sign in again to go on.' using errcode = '42501';
  end if;
  return claimed;
end
$$;

create function orvanta_session_user_id(p_session_token text) returns text
language sql stable as $$ select user_id_of(p_session_token)::text $$;

-- Phones trust broadcasts about a person's picture, so only that person may send them.
create or replace function realtime.may_broadcast(topic text) returns boolean
language sql stable as $$
  select topic not like 'profile-avatar:%'
    or topic = 'profile-avatar:' || public.session_user_id()
$$;

create or replace function realtime.account() returns text
language sql stable as $$ select public.session_user_id()::text $$;

-- Whoever revokes a phone takes the new key from it, too, that it may have begun to ask for.
create function forget_recovery() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  delete from sign_in_recoveries where user_id = new.user_id and device_id = new.device_id;
  return null;
end
$$;

create trigger forget_recovery after update on ov_devices
  for each row when (old.revoked_at is null and new.revoked_at is not null)
  execute function forget_recovery();
