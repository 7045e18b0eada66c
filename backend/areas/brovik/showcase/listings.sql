create policy "signed-in people see what is on offer" on brovik_market_listings
  for select using (status = 'active' and (select caller_uid()) is not null);
create policy "sellers write their own" on brovik_market_listings
  for all using (seller_uid = (select caller_uid()));

alter publication supabase_realtime add table brovik_market_listings;
