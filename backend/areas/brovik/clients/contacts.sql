create policy "businesses keep their own book" on brovik_contacts
  for all using (tailor_uid = (select caller_uid()));
