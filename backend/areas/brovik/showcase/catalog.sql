create policy "businesses read their works" on brovik_catalog
  for select using (tailor_uid = (select caller_uid()));
create policy "businesses add works" on brovik_catalog
  for insert with check (tailor_uid = (select caller_uid()));
create policy "businesses change them" on brovik_catalog
  for update using (tailor_uid = (select caller_uid()));

create function is_shown_to_others(work jsonb) returns boolean
language sql immutable as $$
  select coalesce(
    lower(coalesce(work ->> 'status', 'active')) = 'active'
      and work ->> 'catalogKind' = 'completed_work_portfolio'
      and lower(work ->> 'visibility') = 'client_visible'
      and lower(work ->> 'clientConsent') = 'allowed',
    false
  )
$$;

create policy "others see works that their client allowed to be shown" on brovik_catalog
  for select using ((select caller_uid()) is not null and is_shown_to_others(metadata));

grant insert (
  id, tailor_uid, title, description, image, price, tags, metadata, updated_at
), update (title, description, image, price, tags, metadata, updated_at) on brovik_catalog to anon;

alter publication supabase_realtime add table brovik_catalog;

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

-- Whoever has kept the address of a picture must not find it there once the work is hidden. Phones may still
-- write the former ids, as they hear of the new ones with the answer only.
create function move_hidden_files() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  file record;
begin
  for file in select known_id, id from brovik_moved_files where work_id = new.id loop
    new.metadata := replace(new.metadata::text, file.known_id, file.id)::jsonb;
    new.image := replace(new.image, file.known_id, file.id);
  end loop;
  -- The files of deleted works go.
  if is_shown_to_others(old.metadata) and not is_shown_to_others(new.metadata)
    and new.metadata ->> 'status' is distinct from 'deleted'
  then
    for file in
      select name, split_part(name, '/', 3) as known_id, gen_random_uuid()::text as new_id
      from storage.objects
      where bucket_id = 'brovik-catalog'
        and starts_with(name, concat(new.tailor_uid, '/', new.id, '/'))
        and is_listed(new.metadata, name)
    loop
      update storage.objects set name = replace(name, file.known_id, file.new_id)
      where bucket_id = 'brovik-catalog' and name in (file.name, file.name || '.small');
      update brovik_moved_files set id = file.new_id where work_id = new.id and id = file.known_id;
      insert into brovik_moved_files values (file.known_id, file.new_id, new.id);
      new.metadata := replace(new.metadata::text, file.known_id, file.new_id)::jsonb;
      new.image := replace(new.image, file.known_id, file.new_id);
    end loop;
  end if;
  return new;
end
$$;

create trigger move_hidden_files before update on brovik_catalog
  for each row when (is_written_by_phone()) execute function move_hidden_files();

create function current_name(file text) returns text
language sql stable as $$
  select coalesce(
    (
      select replace(file, known_id, id) from brovik_moved_files
      where work_id = split_part(file, '/', 2) and known_id = split_part(file, '/', 3)
    ),
    file
  )
$$;

-- A file is named by its business, its work and its own id.
create function is_listed(work jsonb, file text) returns boolean
language sql immutable as $$
  select coalesce(
    work -> 'media' @> listed or work -> 'images' @> listed or work -> 'videos' @> listed, false
  )
  from (select jsonb_build_array(jsonb_build_object('storageKey', file)) as listed) wanted
$$;

-- The picture of which this file is the small copy for lists, or the file itself.
create function picture_of(file text) returns text
language sql immutable as $$ select regexp_replace(file, '\.small$', '') $$;

create function is_shown_by_work(file text) returns boolean
language sql stable as $$
  select exists (
    select from brovik_catalog
    where tailor_uid = split_part(file, '/', 1) and id = split_part(file, '/', 2)
      and metadata ->> 'status' is distinct from 'deleted'
      and is_listed(metadata, picture_of(file))
  )
$$;
