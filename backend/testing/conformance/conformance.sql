create policy "everyone uses rooms" on rooms for all using (true);

create policy "signed-in people read" on notes
  for select using ((select session_user_id()) is not null);
create policy "authors write" on notes
  for all using (author_id = (select session_user_id()));

alter publication supabase_realtime add table notes;

create function who_am_i() returns uuid
language sql stable as $$ select session_user_id() $$;

create function notes_of(p_room int, p_most int default 10) returns setof notes
language sql stable as $$
  select * from notes where room_id = p_room order by place limit p_most
$$;

create function do_nothing() returns void
language sql as $$ $$;

create function refuse() returns void
language plpgsql as $$
begin
  raise exception 'Not today' using detail = 'It is closed', hint = 'Come tomorrow';
end
$$;

create policy "signed-in people use files" on storage.objects
  for all using (bucket_id in ('pictures', 'papers') and session_user_id() is not null);

-- All tables that contain a text, past the policies.
create function tables_with(p_text text) returns setof text
language plpgsql security definer as $$
declare
  stored regclass;
  is_found boolean;
begin
  for stored in select oid from pg_class where relkind = 'r' and relnamespace::regnamespace::text !~ '^pg_' loop
    execute format('select exists (select from %s row where strpos(row::text, $1) > 0)', stored)
      into is_found using p_text;
    if is_found then
      return next stored::text;
    end if;
  end loop;
end
$$;

-- A function's required arguments, with their types.
create function parameters_of(p_function text) returns jsonb
language sql stable as $$
  select coalesce(
    jsonb_object_agg(name, format_type(type, null)) filter (where name is not null), '{}'
  )
  from pg_proc
  left join lateral unnest(proargnames[:pronargs], proargtypes::oid[]) parameter (name, type)
    on true
  where proname = p_function
  group by pg_proc.oid
$$;

-- As if a message had been sent before.
create function send_earlier(p_message_id uuid, p_time timestamptz) returns void
language sql security definer as $$
  update ov_messages set sent_at = p_time where id = p_message_id
$$;
