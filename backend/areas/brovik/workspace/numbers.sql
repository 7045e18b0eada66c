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
