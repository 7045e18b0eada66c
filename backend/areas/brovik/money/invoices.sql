create policy "businesses write invoices" on brovik_invoices
  for all using (tailor_uid = (select caller_uid()));
create policy "clients read those sent to them" on brovik_invoices
  for select using (
    client_uid = (select caller_uid()) and client_visible and delivery_status = 'sent'
  );

create policy "both sides read receipts" on brovik_receipts
  for select using ((select caller_uid()) in (client_uid, tailor_uid));

alter publication supabase_realtime add table brovik_invoices;
