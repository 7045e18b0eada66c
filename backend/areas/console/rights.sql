-- Who may do what in the staff's console. `has_staff_role` names the roles that may; nobody else
-- reaches these tables.

-- Who can have done what an entry says.
create function roles_for(recorded_action text) returns text[]
language sql immutable as $$
  select case
    when recorded_action in ('payout_approved', 'payout_rejected', 'payout_held', 'settlement_processed')
      then '{super_admin, finance_admin}'::text[]
    when recorded_action in (
      'verification_approved', 'verification_rejected', 'verification_held', 'business_badge_assigned'
    )
      then '{super_admin, verification_admin}'
    when recorded_action in (
      'user_device_revoked', 'mobile_case_closed', 'mobile_investigation_resolved'
    )
      then '{super_admin, support_admin}'
    when recorded_action in ('mobile_export_completed', 'mobile_audit_export_requested')
      then '{super_admin, verification_admin, auditor}'
    when recorded_action in ('admin_login_approved', 'admin_login_rejected') then every_staff_role()
    else '{super_admin}'
  end
$$;

-- Records a decision together with it, as phones that miss its answer never do. The others add an entry that
-- says more, which takes the place of this one.
create function note_decision(actor uuid, action text, target_type text, target_id text) returns void
language sql security definer set search_path = public as $$
  insert into admin_audit_logs (id, "actorUid", action, "targetType", "targetId", summary, "createdAt", metadata)
  select
    gen_random_uuid(), actor, note_decision.action, target_type, target_id, '', iso_now(), '{"isNote": true}'
  -- They may decide the same again, as they have missed the answer.
  where not exists (
    select from admin_audit_logs
    where "targetType" = target_type and "targetId" = target_id
      and admin_audit_logs.action = note_decision.action and "actorUid" = actor::text and metadata ? 'isNote'
  )
$$;

create function stamp_audit_entry() returns trigger
language plpgsql as $$
begin
  new.metadata := new.metadata - 'isNote';
  new."createdAt" := iso_now();
  return new;
end
$$;

-- Not before it is stored: an entry with an id that is taken replaces nothing.
create function replace_note() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  delete from admin_audit_logs
  where "targetType" = new."targetType" and "targetId" = new."targetId" and action = new.action
    and "actorUid" = new."actorUid" and metadata ? 'isNote';
  return null;
end
$$;

-- As phones write times.
create function iso_now() returns text
language sql stable as $$
  select to_char(clock_timestamp() at time zone 'UTC', 'YYYY-MM-DD"T"HH24:MI:SS.MS"Z"')
$$;

create function staff_name() returns text
language sql stable security definer set search_path = public as $$
  select coalesce(nullif(trim(display_name), ''), 'Commander') from ov_users where id = session_user_id()
$$;

-- Of what a phone sends, only the decision counts, which is one of the arguments after the first: who has
-- made it, and when, the server writes. With the first argument, it names the action in the audit.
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

-- The same for what they add or set.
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

create policy "staff see what they did, and auditors all" on admin_audit_logs
  for select using (
    ("actorUid" = (select session_user_id())::text and (select is_on_staff()))
    or (select has_staff_role('super_admin', 'verification_admin', 'auditor'))
    or ("targetType" = 'wallet_payout_request' and (select has_staff_role('finance_admin')))
  );

-- Nobody may change or delete entries.
create policy "staff record what they do" on admin_audit_logs
  for insert with check (
    "actorUid" = (select session_user_id())::text and has_staff_role(variadic roles_for(action))
  );

grant insert (id, "actorUid", action, "targetType", "targetId", summary, metadata)
  on admin_audit_logs to anon;

create trigger stamp_audit_entry before insert on admin_audit_logs
  for each row when (is_written_by_phone()) execute function stamp_audit_entry();
create trigger replace_note after insert on admin_audit_logs
  for each row when (is_written_by_phone()) execute function replace_note();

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
