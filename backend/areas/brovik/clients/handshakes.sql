create policy "both sides read and write handshakes" on brovik_business_handshakes
  for all using ((select caller_uid()) in (business_uid, tailor_uid, client_uid));

alter publication supabase_realtime add table brovik_business_handshakes;
