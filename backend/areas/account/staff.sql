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
  for all using ((select may_appoint_staff(session_user_id())));

-- Also for members who are Super Commanders already.
create function limit_super_commanders() returns trigger
language plpgsql as $$
declare
  max_super_commanders constant int := 3;
begin
  -- Phones have this role. The server itself may appoint anybody.
  if current_user = 'anon'
    and new.commander_level = 'super_commander'
    and new.commander_status = 'approved'
    and max_super_commanders <= (
      select count(*) from commander_users
      where commander_level = 'super_commander' and commander_status = 'approved'
    )
  then
    raise exception 'Super Commander limit reached: maximum %', max_super_commanders;
  end if;
  return new;
end
$$;

create trigger limit_super_commanders before insert or update on commander_users
  for each row execute function limit_super_commanders();

-- Or they would keep one of the few places.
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

create function is_on_staff() returns boolean
language sql stable as $$
  select has_staff_role(
    'super_admin', 'finance_admin', 'verification_admin', 'service_admin', 'support_admin',
    'customer_care_manager', 'customer_care_agent', 'auditor'
  )
$$;
