-- Who may do what in the staff's console. `has_staff_role` names the roles that may; nobody else
-- reaches these tables.

create policy "staff see what they did, and auditors all" on admin_audit_logs
  for select using (
    ("actorUid" = (select session_user_id())::text and (select is_on_staff()))
    or (select has_staff_role('super_admin', 'verification_admin', 'auditor'))
    or ("targetType" = 'wallet_payout_request' and (select has_staff_role('finance_admin')))
  );

-- Nobody may change or delete entries.
create policy "staff record what they do" on admin_audit_logs
  for insert with check (
    "actorUid" = (select session_user_id())::text and (select is_on_staff())
  );

create policy "staff see logins in their name" on admin_login_requests
  for select using ("staffUid" = (select session_user_id())::text and (select is_on_staff()));

create policy "staff answer them once" on admin_login_requests
  for update using (
    "staffUid" = (select session_user_id())::text and status = 'pending' and (select is_on_staff())
  )
  with check (
    "staffUid" = (select session_user_id())::text and status in ('approved', 'rejected')
  );

create policy "staff see workflows" on commander_approval_workflows
  for select using ((select is_on_staff()));
create policy "chiefs decide workflows" on commander_approval_workflows
  for update using ((select has_staff_role('super_admin')));

create policy "staff see cases" on commander_cases
  for select using ((select is_on_staff()));
create policy "support closes cases" on commander_cases
  for update using ((select has_staff_role('super_admin', 'support_admin')));

create policy "staff see investigations" on commander_investigations
  for select using ((select is_on_staff()));
create policy "support resolves investigations" on commander_investigations
  for update using ((select has_staff_role('super_admin', 'support_admin')));

create policy "staff see notices" on governance_notifications
  for select using ((select is_on_staff()));
create policy "chiefs archive notices" on governance_notifications
  for update using ((select has_staff_role('super_admin')));

create policy "staff see exports" on commander_export_requests
  for select using ((select is_on_staff()));
create policy "who may read the audit log may export it" on commander_export_requests
  for all using ((select has_staff_role('super_admin', 'verification_admin', 'auditor')));

create policy "auditors read the web console's audit log" on commander_audit_logs
  for select using ((select has_staff_role('super_admin', 'verification_admin', 'auditor')));

create policy "chiefs set policies" on wallet_policies
  for all using ((select has_staff_role('super_admin')));

alter publication supabase_realtime add table
  admin_audit_logs,
  admin_login_requests,
  commander_approval_workflows,
  commander_audit_logs,
  commander_cases,
  commander_export_requests,
  commander_investigations,
  governance_notifications;
