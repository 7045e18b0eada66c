-- People upload portraits to their own folder, but can't read or replace them.
create policy "people hand in portraits of their own" on storage.objects
  for insert with check (
    bucket_id = 'quorel-pending'
    and split_part(name, '/', 1) = (select session_user_id())::text
  );

create function portrait_review(portrait quorel_portraits) returns jsonb
language sql immutable as $$
  select jsonb_build_object(
    'portrait_id', portrait.portrait_id,
    'status', portrait.status,
    'review_reason', portrait.review_reason
  )
$$;

-- Reviewed by the office first. The public picture stays as it is.
create function quorel_submit_portrait(p_storage_path text, p_content_type text) returns jsonb
language plpgsql security definer set search_path = public as $$
declare
  submitted quorel_portraits;
begin
  if p_content_type not in ('image/jpeg', 'image/png', 'image/webp') or not exists (
    select from storage.objects
    where bucket_id = 'quorel-pending' and name = p_storage_path
      and split_part(name, '/', 1) = session_user_id()::text
  ) then
    raise exception 'Unable to submit portrait for review.' using errcode = '42501';
  end if;
  -- The office must not publish the one that the person has just replaced.
  update quorel_portraits set status = 'replaced'
  where user_id = session_user_id() and status = 'pending';
  insert into quorel_portraits (user_id, storage_path, content_type)
  values (session_user_id(), p_storage_path, p_content_type)
  returning * into submitted;
  return portrait_review(submitted);
end
$$;

create function quorel_my_portraits() returns setof jsonb
language sql stable security definer set search_path = public as $$
  select portrait_review(portrait) from quorel_portraits portrait
  where user_id = session_user_id() order by created_at desc
$$;
