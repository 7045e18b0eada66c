-- Drops everything but the tables, so that the other files start from the same state on new and old
-- data.
do $$
declare
  own_schemas regnamespace[] := array(
    select oid from pg_namespace where nspname !~ '^pg_' and nspname <> 'information_schema'
  );
  made record;
  view_name text;
begin
  for made in select pubname as name from pg_publication loop
    execute format('drop publication %I', made.name);
  end loop;
  for made in select polname as name, polrelid::regclass as "table" from pg_policy loop
    execute format('drop policy %I on %s', made.name, made."table");
  end loop;
  for made in
    select tgname as name, tgrelid::regclass as "table" from pg_trigger where not tgisinternal
  loop
    execute format('drop trigger %I on %s', made.name, made."table");
  end loop;
  -- All names first: a view goes with another that it reads, and then has none.
  foreach view_name in array array(
    select oid::regclass::text from pg_class where relkind = 'v' and relnamespace = any (own_schemas)
  ) loop
    execute format('drop view if exists %s cascade', view_name);
  end loop;
  for made in
    select oid::regprocedure as name from pg_proc
    where pronamespace = any (own_schemas)
      and not exists (
        select from pg_depend
        -- Except those of extensions, and those used by an index, a constraint or a default value.
        where objid = pg_proc.oid and deptype = 'e'
          or refobjid = pg_proc.oid
            and classid in ('pg_class'::regclass, 'pg_constraint'::regclass, 'pg_attrdef'::regclass)
      )
  loop
    execute format('drop function if exists %s cascade', made.name);
  end loop;
  for made in
    select oid::regclass as name from pg_class
    where relkind = 'r' and relnamespace in ('public'::regnamespace, 'storage'::regnamespace)
  loop
    execute format('alter table %s enable row level security', made.name);
  end loop;
end
$$;

grant usage on schema public, realtime, storage to anon, authenticated, service_role;
revoke all on all tables in schema public, storage from anon, authenticated, service_role;
grant all on all tables in schema public, storage to service_role;
-- Each table's policies stand beside a grant of the columns that phones write. All others are the server's.
grant select, delete on all tables in schema public, storage to anon, authenticated;
grant all on all sequences in schema public to anon, authenticated, service_role;
