-- Pictures are stored before a new order is, whose id can be foretold from its request.
create function may_add_to_order(job_id text) returns boolean
language sql stable security definer set search_path = public as $$
  select not exists (
    select from brovik_orders where id = job_id and caller_uid() not in (business_uid, tailor_uid)
  ) and not exists (
    select from brovik_job_requests
    where starts_with(job_id, 'BM-') and id = substr(job_id, 4) and receiver_uid <> caller_uid()
  )
$$;

-- Pictures in the public bucket. The folders after the first are the order's, sublet's or owner's id.
create function may_store_picture(path text) returns boolean
language sql stable security definer set search_path = public as $$
  select case split_part(path, '/', 1)
    -- Folders for requests that are still being written, with random names.
    when 'brovik-request-prepared' then true
    when 'brovik-orders' then may_add_to_order(split_part(path, '/', 2))
    when 'brovik-market' then split_part(path, '/', 2) = caller_uid()
    when 'brovik-logos' then split_part(path, '/', 2) = caller_uid()
    when 'brovik-sublet-progress' then exists (
      select from brovik_sublets
      where id = split_part(path, '/', 2)
        and caller_uid() in (origin_business_uid, receiving_business_uid)
    )
  end
$$;

create policy "businesses and clients store their pictures" on storage.objects
  for insert with check (
    bucket_id = 'chat-media'
    and owner_id = (select session_user_id())
    and may_store_picture(name)
  );

-- Phones have files deleted that none of their forms needs any more. After a lost answer, they may not know
-- that a record has them.
create function is_shown_picture(path text, owner text) returns boolean
language sql stable security definer set search_path = public as $$
  select case split_part(path, '/', 1)
    when 'brovik-request-prepared' then exists (
      select from brovik_job_requests request where sender_uid = owner and position(picture_of(path) in request::text) > 0
    ) or exists (
      select from brovik_orders job where client_uid = owner and position(picture_of(path) in job::text) > 0
    )
    when 'brovik-market' then is_picture_of_sale(path, owner) or exists (
      select from brovik_market_listings where seller_uid = owner and position(picture_of(path) in media::text) > 0
    )
    else true
  end
$$;

-- The addresses of the seller's pictures that requests and orders show.
create function pictures_of_sales(seller text) returns setof text
language sql stable as $$
  select distinct found[1]
  from (
    select request::text from brovik_job_requests request where receiver_uid = seller
    union all
    select job::text from brovik_orders job where business_uid = seller
  ) sale (shown)
  cross join lateral regexp_matches(shown, concat('brovik-market/', seller, '/[^",)]+'), 'g') found
$$;

create function is_picture_of_sale(path text, seller text) returns boolean
language sql stable as $$
  select exists (select from pictures_of_sales(seller) shown where starts_with(shown, picture_of(path)))
$$;

-- In the public bucket, what goes with a business's account. Buyers keep the pictures of what they have bought.
create function pictures_of_business(owner text) returns setof text
language sql stable as $$
  -- Once for all files: a busy shop has thousands of orders.
  with sold as materialized (select shown from pictures_of_sales(owner) shown)
  select name from storage.objects
  where bucket_id = 'chat-media' and (
    starts_with(name, 'brovik-logos/' || owner || '/')
    or starts_with(name, 'brovik-market/' || owner || '/')
      and not exists (select from sold where starts_with(shown, picture_of(name)))
  )
$$;

create policy "pictures of records stay" on storage.objects as restrictive for delete using (
  bucket_id <> 'chat-media'
  or name !~ '^brovik-(request-prepared|market)/'
  or not is_shown_picture(name, (select caller_uid()))
);

-- Files of forms that nobody finishes any more, as the phone was lost or the app deleted. Each is looked at
-- for a week only: what phones give up later, they delete themselves.
create function forgotten_files() returns table (bucket text, name text)
language sql stable as $$
  select bucket_id, file.name from storage.objects file
  where created_at between now() - interval '97 days' and now() - interval '90 days' and case
    when bucket_id = 'brovik-catalog' then not is_shown_by_work(file.name)
    when bucket_id = 'chat-media' and file.name ~ '^brovik-(request-prepared|market)/'
      then not is_shown_picture(file.name, owner_id::text)
    else false
  end
$$;

-- Only the server asks it. Without arguments, phones could, too.
revoke execute on function forgotten_files from public;
