create policy "businesses read their works" on brovik_catalog
  for select using (tailor_uid = (select caller_uid()));
create policy "businesses add works" on brovik_catalog
  for insert with check (tailor_uid = (select caller_uid()));
create policy "businesses change them" on brovik_catalog
  for update using (tailor_uid = (select caller_uid()));
create policy "others see works that their client allowed to be shown" on brovik_catalog
  for select using (
    (select caller_uid()) is not null
    and lower(coalesce(metadata ->> 'status', 'active')) = 'active'
    and metadata ->> 'catalogKind' = 'completed_work_portfolio'
    and lower(metadata ->> 'visibility') = 'client_visible'
    and lower(metadata ->> 'clientConsent') = 'allowed'
  );

-- Ratings come from the clients of finished orders, not from the business that shows the work.
create function guard_work() returns trigger
language plpgsql as $$
begin
  new.metadata := coalesce(new.metadata, '{}') - array[
    'ratingEvidence', 'ratingVerified', 'customerRatingVerified', 'verifiedCustomerRating',
    'verifiedClientRating'
  ] || jsonb_build_object(
    'tailorUid', new.tailor_uid, 'businessUid', new.tailor_uid, 'ownerUid', new.tailor_uid
  );
  -- The newest come first: none from tomorrow.
  new.updated_at := least(new.updated_at, now());
  if tg_op = 'UPDATE' then
    new.created_at := old.created_at;
    if old.metadata ->> 'status' = 'deleted' then
      -- From both phones, perhaps.
      if new.metadata ->> 'status' = 'deleted' then
        return old;
      end if;
      raise exception 'This work has been deleted on another phone.' using errcode = 'PT404';
    end if;
  end if;
  return new;
end
$$;

-- Triggers run by name, so this one comes before the guard.
create trigger changes_of_work before insert or update on brovik_catalog
  for each row when (is_written_by_phone()) execute function take_changes('metadata', 'work');

create trigger guard_work before insert or update on brovik_catalog
  for each row when (is_written_by_phone()) execute function guard_work();

-- A file is named by its business, its work and its own id.
create function is_shown_by_work(file text) returns boolean
language sql stable as $$
  select exists (
    select from brovik_catalog, (
      select jsonb_build_array(jsonb_build_object('storageKey', file)) as listed
    ) wanted
    where tailor_uid = split_part(file, '/', 1) and id = split_part(file, '/', 2)
      and metadata ->> 'status' is distinct from 'deleted'
      and (metadata -> 'media' @> listed or metadata -> 'images' @> listed or metadata -> 'videos' @> listed)
  )
$$;
