-- Long names are cut: pushes hold little, and notices are read at a glance.
create function in_these_words(words text, facts jsonb) returns text
language plpgsql immutable as $$
declare
  fact record;
begin
  for fact in select * from jsonb_each_text(facts) loop
    words := replace(words, '{' || fact.key || '}', coalesce(left(fact.value, 200), ''));
  end loop;
  return words;
end
$$;

-- The push service refuses what is too long. Phones read whole texts in the record.
create function without_long_texts(facts jsonb) returns jsonb
language sql immutable as $$
  select coalesce(jsonb_object_agg(key, value), '{}') from jsonb_each(facts) where length(value::text) <= 500
$$;

-- Tells whom an event concerns, with the facts that its words need. Those who have caused it know: the caller, or
-- whom the server has named in "news.actor".
create function tell(event text, facts jsonb) returns void
language plpgsql security definer set search_path = public as $$
declare
  told record;
  reader text;
  kind text := split_part(event, '/', 1);
begin
  select * into strict told from told_events() known where known.event = tell.event;
  reader := facts ->> told.reader;
  if reader in (caller_uid(), current_setting('news.actor', true)) or not has_account(reader) then
    return;
  end if;
  if told.notice is not null then
    -- What it said before of the same record is over.
    delete from items
    where owner_id = reader and type = kind and "sourceId" = facts ->> told.opens;
    insert into items (
      id, parent_id, owner_id, type, title, message, "sourceId", priority, "createdAt"
    ) values (
      coalesce(facts ->> 'noticeId', 'NOT-' || gen_random_uuid()), reader, reader, kind, told.title,
      in_these_words(told.notice, facts), facts ->> told.opens,
      case when told.is_urgent then 'high' else 'normal' end, floor(extract(epoch from now()) * 1000)
    )
    on conflict (id) do nothing;
  end if;
  -- Waits until the push service has it: see followWaitingPushes.
  insert into waiting_pushes (user_id, is_urgent, data) values (
    reader::uuid, told.is_urgent, without_long_texts(facts) || jsonb_build_object(
      -- The same if it has to be sent again.
      'pushId', gen_random_uuid(),
      'recipientOvUserId', reader,
      'type', kind,
      'event', nullif(split_part(event, '/', 2), ''),
      'title', in_these_words(told.title, facts),
      'body', trim(in_these_words(coalesce(told.push, told.notice), facts))
    )
  );
  perform pg_notify('waiting_pushes', '');
end
$$;
