create policy "businesses keep their orders" on brovik_orders
  for all using ((select caller_uid()) in (business_uid, tailor_uid));
create policy "clients read theirs" on brovik_orders
  for select using (
    (select caller_uid()) in (client_uid, customer_uid) and not hidden_from_client
  );
