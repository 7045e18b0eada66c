-- Clients can follow the tables of this publication.
create publication supabase_realtime;

-- Stored in a table, as a notification can hold only 8000 bytes.
create function realtime.note_change() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  -- Nothing is sent for rows deleted by a cascade: their keys may reveal something, and nobody can
  -- tell any more who was allowed to see them. Only a "before" trigger knows that it is one.
  -- The same goes for what the server throws away by itself.
  if tg_op = 'DELETE'
    and (pg_trigger_depth() > 1 or current_setting('realtime.is_silent', true) = 'yes')
  then
    return old;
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
  return coalesce(new, old);
end
$$;

-- Who may send to a channel. Areas replace this with their own rules.
create function realtime.may_broadcast(topic text) returns boolean
language sql stable as $$ select true $$;

-- Whose phone asks, or null. Only with an account may it follow changed rows: for all others nothing is asked of
-- the database.
create function realtime.account() returns text
language sql stable as $$ select '' $$;
