-- Shared by the rules of all tailoring tables.

create function caller_uid() returns text
language sql stable as $$ select session_user_id()::text $$;

-- Guards let the server itself write everything. Not for functions that are "security definer".
create function is_written_by_phone() returns boolean
language sql stable as $$ select current_user = 'anon' $$;

create policy "signed-in people find businesses" on brovik_business_profiles
  for select using ((select caller_uid()) is not null);
create policy "owners write their own" on brovik_business_profiles
  for all using (owner_uid = (select caller_uid()));

create policy "everybody has their own" on brovik_native_snapshots
  for all using (id = (select caller_uid()));

create policy "recipients and senders read notices" on items
  for select using ((select caller_uid()) in (owner_id, sender_uid));
create policy "people mark their notices as read" on items
  for update using (owner_id = (select caller_uid()));

create policy "auditors read what workspaces report" on commander_audit_events
  for select using (
    "actorUid" = (select caller_uid())
    or (select has_staff_role('super_admin', 'auditor', 'support_admin'))
  );
create policy "workspaces report in their owner's name" on commander_audit_events
  for insert with check ("actorUid" = (select caller_uid()));
