-- Tables of this publication tell their subscribers about each change.
create publication supabase_realtime;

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

-- Who may send to a channel. An area that has rules of its own replaces this.
create function realtime.may_broadcast(topic text) returns boolean
language sql stable as $$ select true $$;
