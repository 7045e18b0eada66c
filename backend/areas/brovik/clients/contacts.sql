create policy "businesses keep their own book" on brovik_contacts
  for all using (tailor_uid = (select caller_uid()));

alter publication supabase_realtime add table brovik_contacts;

-- A client gets into the book of a business that they are connected with, or only gets their name, phone and
-- picture refreshed there.
create function enter_client(entry brovik_contacts, client text) returns void
language plpgsql security definer set search_path = public as $$
begin
  if not has_card_of(client, entry.tailor_uid) then
    raise exception 'This business has not sent you its card.';
  end if;
  update brovik_contacts
  set name = coalesce(nullif(entry.name, ''), name),
    phone = coalesce(nullif(entry.phone, ''), phone),
    photo = coalesce(nullif(entry.photo, ''), photo),
    updated_at = now()
  where tailor_uid = entry.tailor_uid and uid = client;
  if not found then
    insert into brovik_contacts (
      tailor_uid, id, contact_type, name, phone, photo, uid, source, source_card_id, shop_id
    ) values (
      entry.tailor_uid, entry.tailor_uid || '_' || client, 'Client',
      coalesce(nullif(entry.name, ''), nullif(entry.phone, ''), 'Orvanta Client'), entry.phone,
      entry.photo, client, coalesce(entry.source, 'business_card_accepted'), entry.source_card_id,
      entry.shop_id
    )
    -- The business may enter them at the same moment.
    on conflict (tailor_uid, id) do nothing;
  end if;
end
$$;

-- The app names every column each time. What it doesn't know replaces nothing.
create function guard_contact() returns trigger
language plpgsql as $$
begin
  -- The newest come first: none from tomorrow.
  new.updated_at := least(new.updated_at, now());
  if tg_op = 'INSERT' then
    -- Older phones enter the client themselves.
    if new.tailor_uid <> caller_uid() then
      perform enter_client(new, caller_uid());
      return null;
    end if;
    return new;
  end if;
  new.contact_type := coalesce(new.contact_type, old.contact_type);
  new.name := coalesce(nullif(new.name, ''), old.name);
  new.phone := coalesce(new.phone, old.phone);
  new.uid := coalesce(old.uid, new.uid);
  new.photo := coalesce(new.photo, old.photo);
  new.measurements := coalesce(new.measurements, old.measurements);
  new.job_history := coalesce(new.job_history, old.job_history);
  new.metadata := old.metadata || coalesce(new.metadata, '{}');
  new.source := coalesce(old.source, new.source);
  new.source_card_id := coalesce(new.source_card_id, old.source_card_id);
  new.shop_id := coalesce(new.shop_id, old.shop_id);
  new.created_at := old.created_at;
  return new;
end
$$;

-- Triggers run by name, so this one comes before the guard.
create trigger changes_of_client before insert or update on brovik_contacts
  for each row when (is_written_by_phone()) execute function take_changes('metadata', 'client');

create trigger guard_contact before insert or update on brovik_contacts
  for each row when (is_written_by_phone()) execute function guard_contact();
