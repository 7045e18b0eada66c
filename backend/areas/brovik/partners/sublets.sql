create policy "both businesses read sublets" on brovik_sublets
  for select using ((select caller_uid()) in (origin_business_uid, receiving_business_uid));
create policy "both move them on" on brovik_sublets
  for update using ((select caller_uid()) in (origin_business_uid, receiving_business_uid));

create policy "who reads the sublet reads its progress" on brovik_sublet_progress
  for select using (sublet_id in (select id from brovik_sublets));
create policy "the receiving business reports it" on brovik_sublet_progress
  for insert with check (
    author_business_uid = (select caller_uid())
    and sublet_id in (
      select id from brovik_sublets where receiving_business_uid = (select caller_uid())
    )
  );

create policy "both businesses read what happened" on brovik_sublet_audit_events
  for select using ((select caller_uid()) in (party_a_uid, party_b_uid));

create policy "businesses read their notices" on brovik_sublet_notifications
  for select using (recipient_business_uid = (select caller_uid()));
