-- Pictures in the public bucket. The folders after the first are the order's, sublet's or owner's id.
create function may_store_picture(path text) returns boolean
language sql stable security definer set search_path = public as $$
  select case split_part(path, '/', 1)
    -- Folders for requests that are still being written, with random names.
    when 'brovik-request-prepared' then true
    -- Pictures are stored before a new order is.
    when 'brovik-orders' then not exists (
      select from brovik_orders
      where id = split_part(path, '/', 2) and caller_uid() not in (business_uid, tailor_uid)
    )
    when 'brovik-market' then split_part(path, '/', 2) = caller_uid()
    when 'brovik-logos' then split_part(path, '/', 2) = caller_uid()
    when 'brovik-sublet-progress' then exists (
      select from brovik_sublets
      where id = split_part(path, '/', 2) and receiving_business_uid = caller_uid()
    )
  end
$$;

create policy "businesses and clients store their pictures" on storage.objects
  for insert with check (
    bucket_id = 'chat-media'
    and owner_id = (select session_user_id())
    and may_store_picture(name)
  );
