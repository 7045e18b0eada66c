create policy "businesses keep their own book" on brovik_contacts
  for all using (tailor_uid = (select caller_uid()));

grant insert (
  tailor_uid, id, contact_type, name, phone, photo, uid, measurements, job_history, metadata,
  source, source_card_id, shop_id, updated_at
), update (
  contact_type, name, phone, photo, uid, measurements, job_history, metadata, source,
  source_card_id, shop_id, updated_at
) on brovik_contacts to anon;

alter publication supabase_realtime add table brovik_contacts;

-- Families share a number and a surname, so the first name of one has to be in the other.
create function is_same_name(one text, other text) returns boolean
language sql immutable as $$
  select coalesce(words[1] = any (others) or others[1] = any (words), false)
  from (select name_words(one) as words, name_words(other) as others) names
$$;

create function name_words(name text) returns text[]
language sql immutable as $$
  select array_agg(word)
  from regexp_split_to_table(plain_letters(name), '[^[:alnum:]]+') word where word <> ''
$$;

-- Whoever was written down before they joined Orvanta is known by the number that they have proven here, and by
-- their name. The orders that run are theirs, too. What is ready, the business confirms itself: it may leave
-- over the counter.
create function link_written_client(business text, client text) returns void
language sql security definer set search_path = public as $$
  update brovik_contacts written set uid = client, updated_at = now()
  from ov_users account
  where account.id = as_uuid(client) and written.tailor_uid = business and written.uid is null
    and phone_key(written.phone) = phone_key(account.phone)
    and is_same_name(written.name, account.display_name);

  update brovik_orders job set client_uid = client, customer_uid = client
  from ov_users account
  where account.id = as_uuid(client) and job.business_uid = business and job.client_uid is null
    and job.status not in ('ready', 'delivered', 'cancelled')
    and has_left(job.handover_status) is not true
    and phone_key(job.client_phone) = phone_key(account.phone)
    and is_same_name(job.client_name, account.display_name)
$$;

-- The account of a client who is written down once more.
create function connected_account(entry brovik_contacts) returns text
language sql stable security definer set search_path = public as $$
  select id::text from ov_users
  where phone_key(phone) = phone_key(entry.phone) and is_same_name(entry.name, display_name)
    and are_connected(id::text, entry.tailor_uid)
$$;

-- A client gets into the book of a business that they are connected with, or only gets their name, phone and
-- picture refreshed there.
create function enter_client(entry brovik_contacts, client text) returns void
language plpgsql security definer set search_path = public as $$
begin
  if not has_card_of(client, entry.tailor_uid) then
    raise exception 'This business has not sent you its card.';
  end if;
  perform link_written_client(entry.tailor_uid, client);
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
    new.uid := coalesce(new.uid, connected_account(new));
    return new;
  end if;
  new.contact_type := coalesce(new.contact_type, old.contact_type);
  new.name := coalesce(nullif(new.name, ''), old.name);
  new.phone := coalesce(new.phone, old.phone);
  new.uid := coalesce(old.uid, new.uid, connected_account(new));
  new.photo := coalesce(new.photo, old.photo);
  new.measurements := coalesce(new.measurements, old.measurements);
  new.job_history := coalesce(new.job_history, old.job_history);
  new.metadata := old.metadata || coalesce(new.metadata, '{}');
  new.source := coalesce(old.source, new.source);
  new.source_card_id := coalesce(new.source_card_id, old.source_card_id);
  new.shop_id := coalesce(new.shop_id, old.shop_id);
  return new;
end
$$;

-- A phone puts its measurements together with those that it has read, and names these.
create function guard_measuring() returns trigger
language plpgsql as $$
begin
  if new.metadata -> 'measuredOver' <> coalesce(old.measurements, '[]') then
    raise exception 'Another phone has just measured this client.' using errcode = 'PT409';
  end if;
  return new;
end
$$;

-- Triggers run by name: this one comes first, and the guard last.
create trigger are_measurements_current before update on brovik_contacts
  for each row when (is_written_by_phone()) execute function guard_measuring();

create trigger changes_of_client before insert or update on brovik_contacts
  for each row when (is_written_by_phone()) execute function take_changes('metadata', 'client');

create trigger guard_contact before insert or update on brovik_contacts
  for each row when (is_written_by_phone()) execute function guard_contact();

-- Books that have a client's former number get the new one, but not those of anybody who has written it down
-- without being chosen, or who is blocked.
create function renumber_client() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  update brovik_contacts set phone = new.phone, updated_at = now()
  where uid = new.id::text and phone_key(phone) = phone_key(old.phone)
    and not is_out_of_reach(tailor_uid, uid)
    and (
      are_connected(uid, tailor_uid)
      or exists (select from brovik_job_requests where sender_uid = uid and receiver_uid = tailor_uid)
      or relationship_refusal(new.id, as_uuid(tailor_uid)) is null
    );
  return null;
end
$$;

create trigger renumber_client after update of phone on ov_users
  for each row when (new.phone <> old.phone) execute function renumber_client();

-- Before the business's phone looks for them in its book.
create function link_requesting_client() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform link_written_client(new.receiver_uid, new.sender_uid);
  return null;
end
$$;

create trigger link_requesting_client after update on brovik_job_requests
  for each row when (
    new.negotiation_status = 'tailor_accepted'
    and old.negotiation_status is distinct from new.negotiation_status
  ) execute function link_requesting_client();
