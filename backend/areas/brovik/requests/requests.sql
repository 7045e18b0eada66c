create policy "both sides read and write requests" on brovik_job_requests
  for all using (
    (select caller_uid()) in (sender_uid, receiver_uid)
    and (select caller_uid()) <> all (hidden_from)
  );

alter publication supabase_realtime add table brovik_job_requests;
