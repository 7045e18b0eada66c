create extension pg_trgm;
create extension pgcrypto;
create extension "uuid-ossp";

-- All databases of a server share its roles.
do $$
declare
  missing record;
begin
  for missing in
    select * from (values ('anon', ''), ('authenticated', ''), ('service_role', 'bypassrls'))
      roles (name, rights)
    where name not in (select rolname from pg_roles)
  loop
    execute format('create role %I nologin %s', missing.name, missing.rights);
  end loop;
exception
  -- Another database was faster.
  when duplicate_object or unique_violation then null;
end
$$;
