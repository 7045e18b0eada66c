create policy "both sides read agreements" on brovik_market_agreements
  for select using ((select caller_uid()) in (seller_uid, buyer_uid));
create policy "sellers conclude them" on brovik_market_agreements
  for insert with check (seller_uid = (select caller_uid()));
create policy "sellers move them on" on brovik_market_agreements
  for update using (seller_uid = (select caller_uid()));

alter publication supabase_realtime add table brovik_market_agreements;
