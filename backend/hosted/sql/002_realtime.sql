-- Tables of this publication tell their subscribers about each change.
create publication supabase_realtime;

create schema realtime;

create table realtime.changes (
  position bigserial primary key,
  committed_at timestamptz not null default clock_timestamp(),
  schema_name text not null,
  table_name text not null,
  operation text not null,
  new_row jsonb,
  old_row jsonb
);

-- The rows wait in a table because the text of a notice may have only 8000 bytes.
create function realtime.note_change() returns trigger
language plpgsql security definer as $$
begin
  -- What goes along with a deleted row stays untold: its key may say something, and of a row that is
  -- gone nobody can find out who was allowed to see it.
  if tg_op = 'DELETE' and pg_trigger_depth() > 1 then
    return null;
  end if;
  insert into realtime.changes (schema_name, table_name, operation, new_row, old_row)
  values (
    tg_table_schema,
    tg_table_name,
    tg_op,
    case when tg_op <> 'DELETE' then to_jsonb(new) end,
    case when tg_op <> 'INSERT' then to_jsonb(old) end
  );
  perform pg_notify('realtime_changes', '');
  return null;
end
$$;

create function realtime.watch_published_tables() returns void
language plpgsql as $$
declare
  published record;
begin
  for published in
    select schemaname, tablename from pg_publication_tables where pubname = 'supabase_realtime'
  loop
    execute format(
      'create or replace trigger zz_realtime after insert or update or delete on %I.%I
         for each row execute function realtime.note_change()',
      published.schemaname,
      published.tablename
    );
  end loop;
end
$$;

-- Who may send to a channel. An area that has rules of its own replaces this.
create function realtime.may_broadcast(topic text) returns boolean
language sql stable as $$ select true $$;

grant usage on schema realtime to anon, authenticated, service_role;
