create policy "recipients and senders read notices" on items
  for select using ((select caller_uid()) in (owner_id, sender_uid));
create policy "people notify those they do business with" on items
  for insert with check (may_notify((select caller_uid()), owner_id));
create policy "people mark their notices as read" on items
  for update using ((select caller_uid()) in (owner_id, sender_uid));

alter publication supabase_realtime add table items;

create function guard_notice() returns trigger
language plpgsql as $$
begin
  if tg_op = 'UPDATE' then
    if caller_uid() = old.owner_id then
      old.read := new.read;
      old."readAt" := new."readAt";
    end if;
    return old;
  end if;
  -- People hand over work when they read of a payment, so only the server tells of one.
  if new.id like 'NOT-CF-%' or new.type like 'cofra%' then
    raise exception 'Only Cofra tells people about payments.';
  end if;
  new.sender_uid := caller_uid();
  new.parent_id := new.owner_id;
  new.created_at := now();
  return new;
end
$$;

create trigger guard_notice before insert or update on items
  for each row when (is_written_by_phone()) execute function guard_notice();

create policy "auditors read what workspaces report" on commander_audit_events
  for select using (
    "actorUid" = (select caller_uid())
    or (select has_staff_role('super_admin', 'auditor', 'support_admin'))
  );
create policy "workspaces report in their owner's name" on commander_audit_events
  for insert with check ("actorUid" = (select caller_uid()));
