-- Who may do what in the staff's console. `has_staff_role` names the roles that may; nobody else
-- reaches these tables.

-- As phones write times.
create function iso_now() returns text
language sql stable as $$
  select to_char(clock_timestamp() at time zone 'UTC', 'YYYY-MM-DD"T"HH24:MI:SS.MS"Z"')
$$;

create function staff_name() returns text
language sql stable security definer set search_path = public as $$
  select coalesce(nullif(trim(display_name), ''), 'Commander') from ov_users where id = session_user_id()
$$;

-- Of what a phone sends, only the decision counts; the server writes who has made it, and when. The first
-- argument names it in the audit log, and the others are what can be decided.
create function sign_decision() returns trigger
language plpgsql as $$
begin
  if new.status = any (tg_argv[1:]) is not true then
    raise exception 'This can’t be decided here.' using errcode = '42501';
  end if;
  perform note_decision(
    session_user_id(), tg_argv[0] || '_' || new.status, rtrim(tg_table_name, 's'), old.id
  );
  return jsonb_populate_record(old, jsonb_build_object(
    'status', new.status,
    new.status || 'ByUid', session_user_id(),
    new.status || 'ByName', staff_name(),
    new.status || 'At', iso_now(),
    'rejectReason', to_jsonb(new) -> 'rejectReason',
    'updatedAt', iso_now(),
    'updated_at', now()
  ));
end
$$;

create function sign_request() returns trigger
language plpgsql as $$
begin
  new.status := 'queued';
  new."requestedByUid" := session_user_id();
  new."requestedByName" := staff_name();
  new."createdAt" := iso_now();
  new."updatedAt" := new."createdAt";
  return new;
end
$$;

create function sign_policy() returns trigger
language plpgsql as $$
begin
  new."updatedByUid" := session_user_id();
  new."updatedByName" := staff_name();
  new."updatedAt" := iso_now();
  new.updated_at := now();
  return new;
end
$$;

create policy "staff see logins in their name" on admin_login_requests
  for select using ("staffUid" = (select session_user_id())::text and (select is_on_staff()));

create policy "staff answer them once" on admin_login_requests
  for update using (
    "staffUid" = (select session_user_id())::text and status = 'pending' and (select is_on_staff())
  )
  with check (
    "staffUid" = (select session_user_id())::text and status in ('approved', 'rejected')
  );

grant update (status, "rejectReason") on admin_login_requests to anon;

create trigger sign_decision before update on admin_login_requests
  for each row when (is_written_by_phone()) execute function sign_decision('admin_login', 'approved', 'rejected');

create policy "staff see workflows" on commander_approval_workflows
  for select using ((select is_on_staff()));

create policy "chiefs decide workflows" on commander_approval_workflows
  for update using ((select has_staff_role('super_admin')));

grant update (status) on commander_approval_workflows to anon;

create trigger sign_decision before update on commander_approval_workflows
  for each row when (is_written_by_phone()) execute function sign_decision('mobile_workflow', 'approved', 'rejected');

create policy "staff see cases" on commander_cases
  for select using ((select is_on_staff()));

create policy "support closes cases" on commander_cases
  for update using ((select has_staff_role('super_admin', 'support_admin')));

grant update (status) on commander_cases to anon;

create trigger sign_decision before update on commander_cases
  for each row when (is_written_by_phone()) execute function sign_decision('mobile_case', 'closed');

create policy "staff see investigations" on commander_investigations
  for select using ((select is_on_staff()));

create policy "support resolves investigations" on commander_investigations
  for update using ((select has_staff_role('super_admin', 'support_admin')));

grant update (status) on commander_investigations to anon;

create trigger sign_decision before update on commander_investigations
  for each row when (is_written_by_phone()) execute function sign_decision('mobile_investigation', 'resolved');

create policy "staff see notices" on governance_notifications
  for select using ((select is_on_staff()));

create policy "chiefs archive notices" on governance_notifications
  for update using ((select has_staff_role('super_admin')));

grant update (status) on governance_notifications to anon;

create trigger sign_decision before update on governance_notifications
  for each row when (is_written_by_phone()) execute function sign_decision('mobile_notification', 'archived');

create policy "staff see exports" on commander_export_requests
  for select using ((select is_on_staff()));

create policy "who may read the audit log may export it" on commander_export_requests
  for insert with check ((select has_staff_role('super_admin', 'verification_admin', 'auditor')));

create policy "and complete exports" on commander_export_requests
  for update using ((select has_staff_role('super_admin', 'verification_admin', 'auditor')));

grant insert (id, "reportType", period, note, source, metadata),
  update (status)
  on commander_export_requests to anon;

create trigger sign_request before insert on commander_export_requests
  for each row when (is_written_by_phone()) execute function sign_request();

create trigger sign_decision before update on commander_export_requests
  for each row when (is_written_by_phone()) execute function sign_decision('mobile_export', 'completed');

create policy "auditors read the web console's audit log" on commander_audit_logs
  for select using ((select has_staff_role('super_admin', 'verification_admin', 'auditor')));

create policy "chiefs see policies" on wallet_policies
  for select using ((select has_staff_role('super_admin')));

create policy "chiefs add policies" on wallet_policies
  for insert with check ((select has_staff_role('super_admin')));

create policy "chiefs change policies" on wallet_policies
  for update using ((select has_staff_role('super_admin')));

grant insert (id, retention, source, metadata),
  update (retention, source, metadata)
  on wallet_policies to anon;

create trigger sign_policy before insert or update on wallet_policies
  for each row when (is_written_by_phone()) execute function sign_policy();

alter publication supabase_realtime add table
  admin_audit_logs,
  admin_login_requests,
  commander_approval_workflows,
  commander_audit_logs,
  commander_cases,
  commander_export_requests,
  commander_investigations,
  governance_notifications;
