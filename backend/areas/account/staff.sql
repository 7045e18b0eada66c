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

create policy "chiefs appoint" on commander_users
  for all using ((select may_appoint_staff(session_user_id())));

-- Whether the signed-in person is on the staff, with one of these roles.
create function has_staff_role(variadic roles text[]) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (
    select from commander_users
    where uid = session_user_id()::text
      and command_center_enabled
      and admin_status = 'approved'
      and commander_status = 'approved'
      and lower(admin_roles::text)::jsonb ?| roles
  )
$$;

create function is_on_staff() returns boolean
language sql stable as $$
  select has_staff_role(
    'super_admin', 'finance_admin', 'verification_admin', 'service_admin', 'support_admin',
    'customer_care_manager', 'customer_care_agent', 'auditor'
  )
$$;
