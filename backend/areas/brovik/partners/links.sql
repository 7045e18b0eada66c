create policy "both businesses read and move their link" on brovik_b2b_relationships
  for all using ((select caller_uid()) in (business_a_uid, business_b_uid));
