create policy "both sides see the films" on brovik_transaction_evidence
  for select using ((select caller_uid()) in (seller_uid, buyer_uid));
create policy "people add their own" on brovik_transaction_evidence
  for insert with check (created_by_uid = (select caller_uid()));
