create policy "both sides read pictures" on brovik_relay_attachments
  for select using ((select caller_uid()) in (sender_uid, receiver_uid));
create policy "the sender records them" on brovik_relay_attachments
  for insert with check (sender_uid = (select caller_uid()));
create policy "both sides change their part" on brovik_relay_attachments
  for update using ((select caller_uid()) in (sender_uid, receiver_uid));
