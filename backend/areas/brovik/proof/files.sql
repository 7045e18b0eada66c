-- Films and the files of cases are kept as they were taken: nobody replaces or deletes one.
create policy "people store proof in their own folder" on storage.objects
  for insert with check (
    bucket_id in ('brovik-evidence', 'brovik-case-media')
    and owner_id = (select session_user_id())
    and split_part(name, '/', 1) = (select caller_uid())
  );

create policy "people see their own proof" on storage.objects
  for select using (
    bucket_id in ('brovik-evidence', 'brovik-case-media') and owner_id = (select session_user_id())
  );

create policy "both sides see the films of a transaction" on storage.objects
  for select using (
    bucket_id = 'brovik-evidence'
    and exists (select from brovik_transaction_evidence where storage_path = name)
  );
