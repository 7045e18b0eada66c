create policy "both businesses read sublets" on brovik_sublets
  for select using ((select caller_uid()) in (origin_business_uid, receiving_business_uid));
create policy "both move them on" on brovik_sublets
  for update using ((select caller_uid()) in (origin_business_uid, receiving_business_uid));

grant update (status) on brovik_sublets to anon;

create policy "who reads the sublet reads its progress" on brovik_sublet_progress
  for select using (sublet_id in (select id from brovik_sublets));
create policy "the receiving business reports it" on brovik_sublet_progress
  for insert with check (
    author_business_uid = (select caller_uid())
    and sublet_id in (
      select id from brovik_sublets where receiving_business_uid = (select caller_uid())
    )
  );

grant insert (sublet_id, author_business_uid, note, photo_url, photo_storage_path)
  on brovik_sublet_progress to anon;

-- What is reported carries the stage that the server knows.
create function guard_progress() returns trigger
language plpgsql as $$
declare
  stage text := (select status from brovik_sublets where id = new.sublet_id);
begin
  if stage in ('completed', 'cancelled', 'disputed') then
    raise exception 'This Sublet is % and takes no more progress.', stage using errcode = 'PT409';
  end if;
  new.status_snapshot := stage;
  return new;
end
$$;

create trigger guard_progress before insert on brovik_sublet_progress
  for each row when (is_written_by_phone()) execute function guard_progress();

create policy "both businesses read what happened" on brovik_sublet_audit_events
  for select using ((select caller_uid()) in (party_a_uid, party_b_uid));

-- Phones load their lists again with each notice.
alter publication supabase_realtime add table brovik_sublet_notifications;
create policy "businesses read their notices" on brovik_sublet_notifications
  for select using (recipient_business_uid = (select caller_uid()));

-- Phones change nothing but the status, one step at a time and each side its own steps.
create function moved_sublet(stored brovik_sublets, next_status text) returns brovik_sublets
language plpgsql stable as $$
declare
  actor text;
begin
  if next_status = stored.status then
    return stored;
  end if;
  select step.actor into actor
  from (values
    ('accepted', 'awaiting_handover', stored.origin_business_uid),
    ('awaiting_handover', 'materials_received', stored.receiving_business_uid),
    ('materials_received', 'in_progress', stored.receiving_business_uid),
    ('in_progress', 'ready_for_return', stored.receiving_business_uid),
    ('ready_for_return', 'returned', stored.receiving_business_uid),
    ('returned', 'approved', stored.origin_business_uid),
    ('approved', 'completed', stored.origin_business_uid)
  ) step (status, next_status, actor)
  where step.status = stored.status and step.next_status = moved_sublet.next_status;
  if actor is null then
    raise exception 'Sublet cannot move from % to %.', stored.status, next_status
      using errcode = 'PT409';
  end if;
  if actor <> caller_uid() then
    raise exception 'Only the % T/B can perform this Sublet step.',
      case actor when stored.origin_business_uid then 'originating' else 'receiving' end;
  end if;
  return jsonb_populate_record(stored, jsonb_build_object(
    'status', next_status,
    next_status || '_at', now(),
    'last_status_changed_by_uid', caller_uid(),
    'updated_at', now()
  ));
end
$$;

create function guard_sublet() returns trigger
language plpgsql as $$
begin
  return moved_sublet(old, new.status);
end
$$;

create trigger guard_sublet before update on brovik_sublets
  for each row when (is_written_by_phone()) execute function guard_sublet();

create function clean_parts(parts jsonb) returns text[]
language sql immutable as $$
  select coalesce(array_agg(lower(trim(part))), '{}')
  from jsonb_array_elements_text(coalesce(parts, '[]')) part where trim(part) <> ''
$$;

-- Whether two offers are about the same part of an order.
create function overlap(one brovik_sublet_offers, other brovik_sublet_offers) returns boolean
language sql immutable as $$
  select one.parent_order_id = other.parent_order_id and (
    'whole' in (one.scope_mode, other.scope_mode)
    or clean_parts(one.scope_items) && clean_parts(other.scope_items)
    or coalesce(nullif(lower(trim(one.custom_scope)), '') = lower(trim(other.custom_scope)), false)
  )
$$;

-- Nobody else may be at the same part of an order.
create function check_parts_are_free(offer brovik_sublet_offers) returns void
language plpgsql security definer set search_path = public as $$
begin
  if exists (
    select from brovik_sublets sublet
    join brovik_sublet_offers given on given.id = sublet.offer_id
    where sublet.parent_order_id = offer.parent_order_id
      and sublet.status not in ('completed', 'cancelled', 'disputed')
      and overlap(given, offer)
  ) then
    raise exception 'This production responsibility is already covered by an active child Sublet.'
      using errcode = 'PT409';
  end if;
end
$$;

-- The pictures of an order, but not who sent them to whom. How the garment should look is shared only if
-- the business has chosen so.
create function attachments_for(offer brovik_sublet_offers) returns jsonb
language sql stable security definer set search_path = public as $$
  select coalesce(jsonb_agg(jsonb_build_object(
    'attachment_type', picture.attachment_type,
    'original_name', picture.original_name,
    'url', concat_ws(
      '/', '/storage/v1/object/public', picture.storage_bucket, picture.storage_path
    )
  ) order by picture.created_at), '[]')
  from brovik_orders parent
  join brovik_relay_attachments picture
    on picture.order_id = parent.id or picture.request_id = parent.job_request_id
  where parent.id = offer.parent_order_id
    and (
      picture.attachment_type <> 'style_image'
      or jsonb_array_length(coalesce(offer.style_references_snapshot, '[]')) > 0
    )
$$;

-- The sublet comes with the acceptance, in one step.
create function begin_sublet() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  parent_status text;
begin
  if tg_op = 'UPDATE' and (new.status <> 'accepted' or old.status = 'accepted') then
    return null;
  end if;
  -- Two offers for one order may be accepted at the same moment, or the order ended.
  select status into parent_status from brovik_orders where id = new.parent_order_id for update;
  if parent_status in ('delivered', 'cancelled') then
    raise exception 'This order has been %.', parent_status using errcode = 'PT409';
  end if;
  perform check_parts_are_free(new);
  if tg_op = 'UPDATE' then
    insert into brovik_sublets
    select made.* from jsonb_populate_record(null::brovik_sublets, to_jsonb(new) || jsonb_build_object(
      'id', 'SLT-' || upper(left(gen_random_uuid()::text, 8)),
      'offer_id', new.id,
      'scope_items', coalesce(new.scope_items, '[]'),
      'measurements_snapshot', coalesce(new.measurements_snapshot, '[]'),
      'style_references_snapshot', coalesce(new.style_references_snapshot, '[]'),
      'production_attachments_snapshot', attachments_for(new),
      'accepted_round', new.current_round,
      'vantic', 0,
      'fgc', 0,
      'orvanta_sublet_fee', 0,
      'automatic_vat', 0,
      'client_financials_separate', true,
      'last_status_changed_by_uid', new.accepted_by_uid,
      'created_at', now()
    )) made;
    -- The bargaining is the beginning of its history.
    update brovik_sublet_audit_events
    set sublet_id = (select id from brovik_sublets where offer_id = new.id)
    where sublet_offer_id = new.id;
    update brovik_sublet_offers other set status = 'cancelled', updated_at = now()
    where parent_order_id = new.parent_order_id and status in ('offered', 'negotiating')
      and overlap(other, new);
  end if;
  return null;
end
$$;

create trigger begin_sublet after insert or update on brovik_sublet_offers
  for each row execute function begin_sublet();
