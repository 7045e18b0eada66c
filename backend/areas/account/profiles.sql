-- Of others, procedures tell what the app shows of them.
create policy "people see themselves" on ov_users
  for select using (id = (select session_user_id()));

-- Staff who help, verify or appoint them.
create function sees_people() returns boolean
language sql stable as $$
  select has_staff_role(
    'super_admin', 'support_admin', 'customer_care_manager', 'customer_care_agent',
    'verification_admin'
  ) or may_appoint_staff(session_user_id())
$$;

create policy "staff who help, verify or appoint people see them" on ov_users
  for select using ((select sees_people()));

-- Profiles are saved whether they are there or not. `guard_profile` sees to it that they are.
create policy "people write only themselves" on ov_users
  for insert with check (id = (select session_user_id()));

create policy "people change themselves" on ov_users
  for update using (id = (select session_user_id()));

create policy "people remove themselves" on ov_users
  for delete using (id = (select session_user_id()));

-- `guard_profile` sees to it that they change nothing else.
create policy "verification staff set business badges" on ov_users
  for update using ((select has_staff_role('super_admin', 'verification_admin')));

create policy "chiefs copy the standing of staff into profiles" on ov_users
  for update using ((select may_appoint_staff(session_user_id())));

grant insert (id, email, display_name, metadata, updated_at),
  update (email, display_name, metadata, updated_at)
  on ov_users to anon;

-- Fields of the metadata that only others may set. The app sends them with every profile, so only changes
-- are refused.
create function vouched_metadata(metadata jsonb) returns jsonb
language sql immutable as $$
  select jsonb_build_object(
    'verified', coalesce(metadata -> 'verified', 'false'),
    'admin_roles', coalesce(metadata -> 'admin_roles', '[]'),
    'commander_roles', coalesce(metadata -> 'commander_roles', '[]'),
    'admin_status', coalesce(metadata -> 'admin_status', '"none"'),
    'commander_status', coalesce(metadata -> 'commander_status', '"none"'),
    'commander_level', coalesce(metadata -> 'commander_level', '"none"'),
    'command_center_enabled', coalesce(metadata -> 'command_center_enabled', 'false')
  ) || coalesce(
    (
      select jsonb_object_agg(key, value)
      from jsonb_each(metadata)
      where key like 'businessVerification%'
        or key in (
          'adminRoles', 'commanderRoles', 'adminStatus', 'commanderStatus', 'commanderLevel',
          'commandCenterEnabled'
        )
    ),
    '{}'
  )
$$;

-- What the signed-in member of the staff may set in other people's profiles.
create function entrusted_metadata(metadata jsonb) returns jsonb
language sql stable as $$
  select coalesce(jsonb_object_agg(key, value), '{}')
  from jsonb_each(metadata)
  where (key like 'businessVerification%' and has_staff_role('super_admin', 'verification_admin'))
    or (
      key in (
        'admin_roles', 'commander_roles', 'admin_status', 'commander_status', 'commander_level',
        'command_center_enabled'
      )
      and may_appoint_staff(session_user_id())
    )
$$;

-- Whoever sets a business badge does it in their own name, with the server's time in ms.
create function signature_of_badge(stored jsonb, sent jsonb) returns jsonb
language sql stable as $$
  select case
    when (stored -> 'businessVerificationStatus', stored -> 'businessVerificationUpdatedAt')
        is distinct from (sent -> 'businessVerificationStatus', sent -> 'businessVerificationUpdatedAt')
      and has_staff_role('super_admin', 'verification_admin')
    then jsonb_build_object(
      'businessVerificationApprovedBy', session_user_id(),
      'businessVerificationApprovedAt', moment,
      'businessVerificationUpdatedAt', moment
    )
    else '{}'
  end
  from (select (extract(epoch from now()) * 1000)::bigint as moment)
$$;

create function guard_profile() returns trigger
language plpgsql as $$
declare
  before ov_users := old;
  is_of_another boolean := before.id <> session_user_id();
begin
  -- Phones have this role. The server itself may write everything.
  if current_user <> 'anon' then
    return new;
  end if;
  -- An upsert fires this twice, the second time as an update. The lock keeps the row until then.
  if tg_op = 'INSERT' then
    perform from ov_users where id = new.id for key share;
    if not found then
      raise exception 'This account has been deleted.' using errcode = 'PT404';
    end if;
    return new;
  end if;
  if is_of_another then
    before.metadata := before.metadata || entrusted_metadata(new.metadata)
      || signature_of_badge(before.metadata, new.metadata);
    -- What the phone says of these is compared below.
    new.metadata := new.metadata || entrusted_metadata(before.metadata);
  end if;
  if vouched_metadata(new.metadata) <> vouched_metadata(before.metadata) then
    raise exception 'Roles and verification are not yours to change.'
      using errcode = '42501';
  end if;
  if is_of_another then
    -- The app sends the whole profile, as it was when it was read. Only the staff's part counts.
    before.updated_at := now();
    return before;
  end if;
  return new;
end
$$;

create trigger guard_profile before insert or update on ov_users
  for each row execute function guard_profile();

create function profile_identity(person ov_users) returns jsonb
language sql immutable as $$
  select jsonb_build_object(
    'ov_user_id', person.id,
    'display_name', person.display_name,
    'photo_url', coalesce(person.photo_url, '')
  )
$$;

-- Contacts also learn the number, as it may have changed.
create function orvanta_get_profile_identity_metadata(p_user_ids text[]) returns setof jsonb
language sql stable security definer set search_path = public as $$
  select profile_identity(ov_users) || case
    when exists (
      select from ov_relationships
      where state = 'active'
        and low_user_id = least(ov_users.id, session_user_id())
        and high_user_id = greatest(ov_users.id, session_user_id())
    ) then jsonb_build_object('phone', phone)
    else '{}'
  end
  from (select distinct as_uuid(reference) as id from unnest(p_user_ids) reference) wanted
  join ov_users using (id)
  where (select session_user_id()) is not null
$$;

-- Null leaves a field unchanged. New pictures go through the office: here people only take theirs away.
create function orvanta_update_own_profile_identity(p_display_name text, p_photo_url text)
returns jsonb
language plpgsql security definer set search_path = public as $$
declare
  me ov_users;
begin
  select * into me from ov_users where id = session_user_id() for update;
  if p_photo_url <> '' and p_photo_url is distinct from me.photo_url then
    raise exception 'Hand in a new picture for review first.' using errcode = '42501';
  end if;
  update ov_users
  set display_name = coalesce(p_display_name, display_name),
    photo_url = coalesce(p_photo_url, photo_url),
    metadata = metadata || jsonb_strip_nulls(
      jsonb_build_object('name', p_display_name, 'avatar', p_photo_url)
    ),
    updated_at = now()
  where id = me.id
  returning * into me;
  return case when me.id is not null then profile_identity(me) end;
end
$$;
