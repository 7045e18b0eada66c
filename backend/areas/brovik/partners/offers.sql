create policy "both businesses read offers" on brovik_sublet_offers
  for select using ((select caller_uid()) in (origin_business_uid, receiving_business_uid));
create policy "the first business makes them" on brovik_sublet_offers
  for insert with check (origin_business_uid = (select caller_uid()));
create policy "both move them on" on brovik_sublet_offers
  for update using ((select caller_uid()) in (origin_business_uid, receiving_business_uid));

create policy "who reads the offer reads its rounds" on brovik_sublet_negotiation_rounds
  for select using (offer_id in (select id from brovik_sublet_offers));
create policy "people propose in their own name" on brovik_sublet_negotiation_rounds
  for insert with check (
    proposed_by_uid = (select caller_uid()) and offer_id in (select id from brovik_sublet_offers)
  );
