create policy "recipients and senders read notices" on items
  for select using ((select caller_uid()) in (owner_id, sender_uid));
create policy "people notify those they do business with" on items
  for insert with check (may_notify((select caller_uid()), owner_id));
create policy "people mark their notices as read" on items
  for update using (owner_id = (select caller_uid()));

grant insert (
  id, parent_id, owner_id, type, "clientUid", "clientPhone", "clientName", action, "sourceId",
  priority, status, "createdAt", "updatedAt", metadata
), update (read, "readAt") on items to anon;

alter publication supabase_realtime add table items;

-- Only the business's phone knows its plans for pickup and delivery. It tells of each again until it has an answer.
create function tell_of_plan(notice items) returns void
language sql security definer set search_path = public as $$
  select tell(notice.type, facts_of(job) || jsonb_build_object(
    'date', coalesce(nullif(notice.action ->> 'date', ''), 'the selected date'),
    'noticeId', notice.id
  ))
  from brovik_orders job
  where id = notice."sourceId" and business_uid = caller_uid() and client_uid = notice.owner_id
    -- The order may have ended before the phone had a connection.
    and is_running(job) and not exists (select from items where id = notice.id)
$$;

-- Phones say what they have done, and the server has told it already: with the record itself.
create function guard_notice() returns trigger
language plpgsql as $$
begin
  if may_notify(caller_uid(), new.owner_id) is not true then
    raise exception 'There is nothing to tell this person.' using errcode = 'PT404';
  end if;
  if new.type in ('pickup_scheduled', 'delivery_requested', 'ready_for_pickup', 'out_for_delivery') then
    perform tell_of_plan(new);
  end if;
  return null;
end
$$;

create trigger guard_notice before insert on items
  for each row when (is_written_by_phone()) execute function guard_notice();
