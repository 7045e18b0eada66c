create policy "people keep their own designs" on brovik_tamsel_designs
  for all using (owner_uid = (select caller_uid()));
