create policy "both sides read" on brovik_following_businesses
  for select using (
    (select caller_uid()) in (client_uid, follower_uid, business_uid, tailor_uid, owner_uid)
  );
create policy "clients follow businesses" on brovik_following_businesses
  for all using ((select caller_uid()) in (client_uid, follower_uid));

alter publication supabase_realtime add table brovik_following_businesses;
