-- What counts of the rows that phones write. A row's extras are what has no column of its own: they are in its column
-- "payload" or "metadata".

-- The fields of an object with these names.
create function pick(object jsonb, names text[]) returns jsonb
language sql immutable as $$
  select coalesce(jsonb_object_agg(key, value), '{}')
  from jsonb_each(case jsonb_typeof(object) when 'object' then object else '{}' end)
  where key = any (names)
$$;

-- Phones may repeat other columns in the extras, by the app's names: those don't count. The trigger names the extras'
-- column, and what the app calls others differently. Triggers run by name: call it "values_once", so that it follows
-- those that decide what counts.
create function keep_values_once() returns trigger
language plpgsql as $$
declare
  written jsonb := to_jsonb(new);
  extras jsonb := written -> tg_argv[0];
begin
  return jsonb_populate_record(new, jsonb_build_object(tg_argv[0], (
    select coalesce(jsonb_object_agg(key, value), '{}')
    from jsonb_each(case jsonb_typeof(extras) when 'object' then extras else '{}' end)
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

-- What a phone says it has changed in a record, by the names of columns and of extras. The rest of what it writes
-- may be old. Null, from older builds: all of it counts.
create function changed_fields(extras jsonb) returns text[]
language sql immutable as $$
  select array(select jsonb_array_elements_text(extras -> 'changedFields'))
  where jsonb_typeof(extras -> 'changedFields') = 'array'
$$;

-- The stored row with only these columns and extras as they were written.
create function with_changes(stored anyelement, written anyelement, extras_column text, fields text[])
returns anyelement
language sql immutable as $$
  select jsonb_populate_record(stored, pick(to_jsonb(written), fields) || jsonb_build_object(
    extras_column,
    coalesce(to_jsonb(stored) -> extras_column, '{}') || pick(to_jsonb(written) -> extras_column, fields)
  ))
$$;

-- Does this for a table whose trigger names the extras' column, and what people call the record.
create function take_changes() returns trigger
language plpgsql as $$
declare
  extras_column text := tg_argv[0];
  fields text[] := changed_fields(to_jsonb(new) -> extras_column);
begin
  if fields is null then
    return new;
  end if;
  if tg_op = 'UPDATE' then
    return with_changes(old, new, extras_column, fields);
  end if;
  if is_stored(tg_table_name, new.id) then
    return new;
  end if;
  -- Only a new record names its id. If it is there, its first answer was lost.
  if 'id' <> all (fields) then
    raise exception 'This % has been deleted on another phone.', tg_argv[1] using errcode = 'PT404';
  end if;
  return jsonb_populate_record(
    new, jsonb_build_object(extras_column, (to_jsonb(new) -> extras_column) - 'changedFields')
  );
end
$$;
