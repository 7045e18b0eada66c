-- PostgreSQL also takes "NaN" and "Infinity" for numbers, which no sum survives.
do $$
declare
  found record;
begin
  for found in
    select attrelid::regclass as "table", attname as "column" from pg_attribute
    join pg_class on pg_class.oid = attrelid
    where relkind = 'r' and relname ~ '^(brovik|cofra)_' and atttypid = 'numeric'::regtype and not attisdropped
  loop
    execute format(
      'update %1$s set %2$I = 0 where %2$I in (''NaN'', ''Infinity'', ''-Infinity'');
       alter table %1$s add constraint %3$I check (%2$I > ''-Infinity'' and %2$I < ''Infinity'')',
      found."table", found."column", found."column" || '_is_number'
    );
  end loop;
end
$$;
