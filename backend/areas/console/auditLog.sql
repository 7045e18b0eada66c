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

-- Records a decision in the same transaction. Phones also add an entry, which says more and takes the place of
-- this one, but not if they have missed the answer.
create function note_decision(actor uuid, action text, target_type text, target_id text) returns void
language sql security definer set search_path = public as $$
  insert into admin_audit_logs (id, "actorUid", action, "targetType", "targetId", summary, "createdAt", metadata)
  select
    gen_random_uuid(), actor, note_decision.action, target_type, target_id, '', iso_now(), '{"isNote": true}'
  -- Whoever has missed the answer may decide the same again.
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
