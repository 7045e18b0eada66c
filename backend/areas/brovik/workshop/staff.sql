create policy "businesses keep their own staff" on brovik_staff
  for all using (business_uid = (select caller_uid()));
