-- Some tables have a column for all that has none of its own, "payload" or "metadata".

-- The fields of an object with these names.
create function pick(object jsonb, names text[]) returns jsonb
language sql immutable as $$
  select coalesce(jsonb_object_agg(key, value), '{}')
  from jsonb_each(case jsonb_typeof(object) when 'object' then object else '{}' end)
  where key = any (names)
$$;

-- Phones may repeat other columns there, by the app's names: those don't count. The trigger names the column, and
-- what the app calls others differently. Triggers run by name: call it "values_once", so that it comes last.
create function keep_values_once() returns trigger
language plpgsql as $$
declare
  written jsonb := to_jsonb(new);
  others jsonb := written -> tg_argv[0];
begin
  return jsonb_populate_record(new, jsonb_build_object(tg_argv[0], (
    select coalesce(jsonb_object_agg(key, value), '{}')
    from jsonb_each(case jsonb_typeof(others) when 'object' then others else '{}' end)
    cross join lateral (select lower(regexp_replace(key, '([A-Z])', '_\1', 'g')) as column_name) named
    where value <> 'null' and not written ?| array[column_name, column_name || '_ms'] and key <> all (tg_argv)
  )));
end
$$;

-- The entries of two copies of a list, each once and the oldest first. Where both have one, that of
-- the first copy counts.
create function merge_entries(first jsonb, second jsonb) returns jsonb
language sql immutable as $$
  select coalesce(jsonb_agg(entry order by entry ->> 'createdAt', copy desc, place), '[]')
  from (
    select distinct on (coalesce(entry ->> 'id', entry::text)) *
    from (
      select 1 as copy, * from jsonb_array_elements(
        case jsonb_typeof(first) when 'array' then first else '[]' end
      ) with ordinality listed (entry, place)
      union all
      select 2, * from jsonb_array_elements(
        case jsonb_typeof(second) when 'array' then second else '[]' end
      ) with ordinality listed (entry, place)
    ) entries
    order by coalesce(entry ->> 'id', entry::text), copy
  ) merged
$$;

-- An upsert of a row that exists comes to the triggers for inserts first. They leave it to those for updates,
-- and lock the row, so that nobody deletes it in between.
create function is_stored(table_name name, row_id text) returns boolean
language plpgsql as $$
declare
  is_there boolean;
begin
  execute format('select true from %I where id = $1 for key share', table_name)
  into is_there using row_id;
  return coalesce(is_there, false);
end
$$;

-- What a phone says it has changed in a record, by the names of columns and of fields in the copy. The
-- rest of what it writes may be old. Null, from older builds: all of it counts.
create function changed_fields(copy jsonb) returns text[]
language sql immutable as $$
  select array(select jsonb_array_elements_text(copy -> 'changedFields'))
  where jsonb_typeof(copy -> 'changedFields') = 'array'
$$;

-- The stored row with only these columns, and fields of its copy, as they were written.
create function with_changes(stored anyelement, written anyelement, copy text, fields text[])
returns anyelement
language sql immutable as $$
  select jsonb_populate_record(stored, pick(to_jsonb(written), fields) || jsonb_build_object(
    copy, coalesce(to_jsonb(stored) -> copy, '{}') || pick(to_jsonb(written) -> copy, fields)
  ))
$$;

-- Does this for a table whose trigger names the copy's column, and what people call the record.
create function take_changes() returns trigger
language plpgsql as $$
declare
  copy text := tg_argv[0];
  fields text[] := changed_fields(to_jsonb(new) -> copy);
begin
  if fields is null then
    return new;
  end if;
  if tg_op = 'UPDATE' then
    return with_changes(old, new, copy, fields);
  end if;
  if is_stored(tg_table_name, new.id) then
    return new;
  end if;
  -- Only a new record names its id. If it is there, its first answer was lost.
  if 'id' <> all (fields) then
    raise exception 'This % has been deleted on another phone.', tg_argv[1] using errcode = 'PT404';
  end if;
  return jsonb_populate_record(
    new, jsonb_build_object(copy, (to_jsonb(new) -> copy) - 'changedFields')
  );
end
$$;

-- Null for what isn't a number. The app writes times and amounts as numbers or as texts.
create function as_number(value text) returns numeric
language sql immutable as $$ select case when value ~ '^-?\d+(\.\d+)?$' then value::numeric end $$;

-- The next free number after one that others have, such as "BM-481206".
create function count_on(number text) returns text
language sql immutable as $$
  select regexp_replace(number, '\d*$', '') || lpad((digits::numeric + 1)::text, length(digits), '0')
  from (select coalesce(nullif(substring(number from '\d+$'), ''), '0') as digits) ending
$$;

-- Two phones of a business may count on at the same moment.
create function count_alone() returns void
language sql as $$ select pg_advisory_xact_lock(hashtext('numbers of ' || caller_uid())) $$;

-- A phone's time in milliseconds, or the server's where that clock is ahead.
create function not_ahead(written bigint) returns bigint
language sql stable as $$
  select least(written, floor(extract(epoch from now()) * 1000)::bigint)
$$;
