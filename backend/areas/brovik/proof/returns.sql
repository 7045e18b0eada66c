create policy "both sides read returns" on brovik_returns
  for select using ((select caller_uid()) in (seller_uid, buyer_uid));

create policy "who reads the return reads its inspections" on brovik_return_inspections
  for select using (return_id in (select id from brovik_returns));

create policy "who reads the order reads its corrections" on brovik_job_correction_cycles
  for select using (order_id in (select id from brovik_orders));
