grant insert (id, bucket_id, name, metadata) on storage.objects to anon;
