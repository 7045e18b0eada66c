do $$
declare
  found record;
begin
  -- Phones may not use a table without a policy.
  for found in
    select oid::regclass as "table" from pg_class
    where relkind = 'r' and relnamespace = 'public'::regnamespace
      and oid not in (select polrelid from pg_policy)
  loop
    execute format('revoke all on %s from anon, authenticated', found."table");
  end loop;
  -- Views apply the policies of their reader.
  for found in
    select oid::regclass as "view" from pg_class
    where relkind = 'v' and relnamespace = 'public'::regnamespace
      and not exists (select from pg_depend where objid = pg_class.oid and deptype = 'e')
  loop
    execute format('alter view %s set (security_invoker = true)', found."view");
  end loop;
  -- Triggers run by name. Phones hear of a row before what other triggers change because of it.
  for found in select format('%I.%I', schemaname, tablename) as "table" from pg_publication_tables loop
    execute format(
      'create trigger aa_realtime after insert or update on %1$s
         for each row execute function realtime.note_change();
       create trigger zz_realtime_deletion before delete on %1$s
         for each row execute function realtime.note_change()',
      found."table"
    );
  end loop;
end
$$;

-- Functions could refer to later ones until now.
set local check_function_bodies = on;
select case lanname when 'sql' then fmgr_sql_validator(pg_proc.oid) else plpgsql_validator(pg_proc.oid) end
from pg_proc join pg_language on pg_language.oid = prolang
where lanname in ('sql', 'plpgsql') and pronamespace::regnamespace::text !~ '^pg_|^information_schema$';
