-- `security definer`, as the table's own policies call it.
create function may_appoint_staff(person uuid) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (
    select from commander_users
    where uid = person::text
      and commander_status = 'approved'
      and (commander_roles ? 'super_commander' or admin_roles ? 'super_admin')
  )
$$;

create policy "staff see themselves, and their chiefs see all" on commander_users
  for select using (
    uid = (select session_user_id())::text or (select may_appoint_staff(session_user_id()))
  );

alter publication supabase_realtime add table commander_users;

create policy "chiefs appoint" on commander_users
  for insert with check ((select may_appoint_staff(session_user_id())));

create policy "chiefs appoint members" on commander_users
  for update using ((select may_appoint_staff(session_user_id())));

grant insert (
  uid, command_center_enabled, commander_enabled, commander_level, admin_status, commander_status,
  admin_roles, commander_roles, created_as, metadata
), update (
  command_center_enabled, commander_enabled, commander_level, admin_status, commander_status,
  admin_roles, commander_roles, created_as, metadata
) on commander_users to anon;

-- Whether somebody may do everything that chiefs do.
create function leads_staff(member commander_users) returns boolean
language sql immutable as $$
  select coalesce(member.commander_status = 'approved', false) and (
    coalesce(member.commander_level = 'super_commander', false)
    or coalesce(lower(member.admin_roles::text)::jsonb ? 'super_admin', false)
    or coalesce(member.commander_roles ? 'super_commander', false)
  )
$$;

-- Chiefs appoint in their own name. The server itself may appoint anybody, and as many chiefs as it likes.
create function guard_appointment() returns trigger
language plpgsql as $$
declare
  max_super_commanders constant int := 3;
begin
  -- An upsert fires this twice, the second time as an update. The lock keeps the row until then.
  if tg_op = 'INSERT' then
    perform from commander_users where uid = new.uid for key share;
    if found then
      return new;
    end if;
  end if;
  new.promoted_by_uid := session_user_id();
  new.promoted_by_name := staff_name();
  new.updated_at := now();
  -- Also for members who are Super Commanders already.
  if leads_staff(new) and (
    new.commander_level = 'super_commander' or tg_op = 'INSERT' or not leads_staff(old)
  ) then
    -- Of several promotions at once, each counts those before it.
    perform pg_advisory_xact_lock(hashtext('super commanders'));
    if max_super_commanders <= (
      select count(*) from commander_users
      where commander_level = 'super_commander' and commander_status = 'approved'
    ) then
      raise exception 'Super Commander limit reached: maximum %', max_super_commanders;
    end if;
    new.commander_level := 'super_commander';
  elsif leads_staff(new) then
    -- Whoever is written again without the level still counts.
    new.commander_level := old.commander_level;
  end if;
  return new;
end
$$;

create trigger guard_appointment before insert or update on commander_users
  for each row when (is_written_by_phone()) execute function guard_appointment();

-- Nobody who was dismissed comes back by an older offer.
create function end_open_offers() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  update official_messages set role = null, body = body || ' This offer has ended.'
  where user_id::text = old.uid and role is not null and accepted is null;
  return null;
end
$$;

create trigger end_offers_at_dismissal after delete on commander_users
  for each row execute function end_open_offers();

create trigger end_offers_at_suspension after update on commander_users
  for each row when (old.commander_status = 'approved' and new.commander_status is distinct from 'approved')
  execute function end_open_offers();

-- There are few places on the staff: a deleted account gives its own back.
create function drop_staff_record() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  delete from commander_users where uid = old.id::text;
  return null;
end
$$;

create trigger drop_staff_record after delete on ov_users
  for each row execute function drop_staff_record();

create function staff_member_has_role(person uuid, variadic roles text[]) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (
    select from commander_users
    where uid = person::text
      and command_center_enabled
      and admin_status = 'approved'
      and commander_status = 'approved'
      and lower(admin_roles::text)::jsonb ?| roles
  )
$$;

-- Whether the signed-in person is on the staff, with one of these roles.
create function has_staff_role(variadic roles text[]) returns boolean
language sql stable as $$ select staff_member_has_role(session_user_id(), variadic roles) $$;

create function every_staff_role() returns text[]
language sql immutable as $$
  select '{
    super_admin, finance_admin, verification_admin, service_admin, support_admin,
    customer_care_manager, customer_care_agent, auditor
  }'::text[]
$$;

create function is_on_staff() returns boolean
language sql stable as $$ select has_staff_role(variadic every_staff_role()) $$;
