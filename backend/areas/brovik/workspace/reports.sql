create policy "auditors read what workspaces report" on commander_audit_events
  for select using (
    "actorUid" = (select caller_uid())
    or (select has_staff_role('super_admin', 'auditor', 'support_admin'))
  );
create policy "workspaces report in their owner's name" on commander_audit_events
  for insert with check ("actorUid" = (select caller_uid()));

grant insert (
  id, module, "eventType", title, "businessName", "businessPhone", "actorUid", "actorName",
  source, status, "previousStatus", "workflowStage", "requestId", "orderId", "orderSerialNo",
  "clientId", "clientUid", "clientName", "clientPhone", "tailorId", "tailorName", "noteId", note,
  "createdAt", "updatedAt", metadata
) on commander_audit_events to anon;
