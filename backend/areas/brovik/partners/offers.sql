create policy "both businesses read offers" on brovik_sublet_offers
  for select using ((select caller_uid()) in (origin_business_uid, receiving_business_uid));
create policy "the first business makes them" on brovik_sublet_offers
  for insert with check (origin_business_uid = (select caller_uid()));
create policy "both answer them" on brovik_sublet_offers
  for update using ((select caller_uid()) in (origin_business_uid, receiving_business_uid));

grant insert (
  id, parent_order_id, parent_order_serial, b2b_relationship_id, origin_business_uid,
  receiving_business_uid, scope_mode, scope_items, custom_scope, material_responsibility,
  measurements_snapshot, style_references_snapshot, handover_method, return_method, notes,
  current_amount, completion_date, replaces
), update (status, current_round, agreed_amount) on brovik_sublet_offers to anon;

create policy "who reads the offer reads its rounds" on brovik_sublet_negotiation_rounds
  for select using (offer_id in (select id from brovik_sublet_offers));
create policy "people propose in their own name" on brovik_sublet_negotiation_rounds
  for insert with check (proposed_by_uid = (select caller_uid()));

grant insert (
  offer_id, round_number, proposed_by_uid, amount, completion_date, notes
) on brovik_sublet_negotiation_rounds to anon;

-- An agreement binds two partners who can still reach each other.
create function require_partner(link_id text, other text) returns void
language plpgsql stable as $$
begin
  if not exists (
    select from brovik_b2b_relationships
    where id = link_id and status = 'active' and other in (business_a_uid, business_b_uid)
  ) then
    raise exception 'You are not partners with this business at the moment.';
  end if;
  perform require_reach(other);
end
$$;

-- A business that got no answer has changed the offer since. What its partner hasn't answered makes room for it.
create function replace_offers(ids text[], business text) returns void
language sql security definer set search_path = public as $$
  update brovik_sublet_offers set status = 'cancelled', updated_at = now()
  where id = any (ids) and origin_business_uid = business and status = 'offered'
$$;

create function new_offer(written brovik_sublet_offers) returns brovik_sublet_offers
language plpgsql as $$
declare
  parent brovik_orders;
begin
  perform require_partner(
    written.b2b_relationship_id, nullif(written.receiving_business_uid, caller_uid())
  );
  select * into parent from brovik_orders
  where id = written.parent_order_id and business_uid = caller_uid();
  if parent.id is null then
    raise exception 'Choose one of your own orders.';
  end if;
  perform replace_offers(written.replaces, caller_uid());
  written.replaces := null;
  written.garment_type := parent.garment_type;
  written.origin_shop_id := shop_id_of(written.origin_business_uid);
  written.receiving_shop_id := shop_id_of(written.receiving_business_uid);
  written.current_proposed_by_uid := caller_uid();
  return written;
end
$$;

-- Phones only accept or decline. They name the round and the amount that they show.
create function answered_offer(stored brovik_sublet_offers, written brovik_sublet_offers)
returns brovik_sublet_offers
language plpgsql stable as $$
begin
  if written.status = stored.status then
    return stored;
  end if;
  if stored.status not in ('offered', 'negotiating') then
    raise exception 'This Sublet offer is no longer open.' using errcode = 'PT409';
  end if;
  if written.current_round is distinct from stored.current_round
    or coalesce(written.agreed_amount, stored.current_amount) <> stored.current_amount
    or written.status not in ('accepted', 'declined')
  then
    raise exception 'Offer changed. Refresh and try again.' using errcode = 'PT409';
  end if;
  if caller_uid() = stored.current_proposed_by_uid then
    raise exception '%', case written.status
      when 'accepted' then 'The T/B that made the current proposal cannot accept its own proposal.'
      else 'Wait for the other T/B to respond to the current proposal.'
    end;
  end if;
  stored.status := written.status;
  if written.status = 'accepted' then
    perform require_partner(stored.b2b_relationship_id, stored.current_proposed_by_uid);
    stored.agreed_amount := stored.current_amount;
    stored.accepted_by_uid := caller_uid();
    stored.accepted_at := now();
  else
    stored.declined_by_uid := caller_uid();
    stored.declined_at := now();
  end if;
  stored.updated_at := now();
  return stored;
end
$$;

create function guard_offer() returns trigger
language plpgsql as $$
begin
  return case tg_op when 'UPDATE' then answered_offer(old, new) else new_offer(new) end;
end
$$;

create trigger guard_offer before insert or update on brovik_sublet_offers
  for each row when (is_written_by_phone()) execute function guard_offer();

-- An offer is its own first round.
create function add_first_round() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  insert into brovik_sublet_negotiation_rounds (
    offer_id, round_number, proposed_by_uid, amount, completion_date, notes
  ) values (
    new.id, 1, new.current_proposed_by_uid, new.current_amount, new.completion_date, new.notes
  );
  return null;
end
$$;

create trigger add_first_round after insert on brovik_sublet_offers
  for each row execute function add_first_round();

-- A phone makes a counteroffer by adding the next round, which changes the offer in the same step.
create function counter_offer(round brovik_sublet_negotiation_rounds, actor text) returns void
language plpgsql security definer set search_path = public as $$
declare
  offer brovik_sublet_offers;
begin
  select * into offer from brovik_sublet_offers
  where id = round.offer_id and actor in (origin_business_uid, receiving_business_uid) for update;
  if offer.id is null then
    raise exception 'Only a T/B party to this Sublet can counter.';
  end if;
  if offer.status not in ('offered', 'negotiating') then
    raise exception 'This Sublet offer is no longer open for negotiation.' using errcode = 'PT409';
  end if;
  -- The last round again, as its answer was lost. The phone learns from the unique key that it is there.
  if (round.round_number, round.amount, round.completion_date, actor) is not distinct from (
    offer.current_round, offer.current_amount, offer.completion_date, offer.current_proposed_by_uid
  ) then
    return;
  end if;
  if actor = offer.current_proposed_by_uid then
    raise exception 'Wait for the other T/B to respond to the current proposal.';
  end if;
  if round.round_number <> offer.current_round + 1 then
    raise exception 'Offer changed. Refresh and try again.' using errcode = 'PT409';
  end if;
  perform require_partner(offer.b2b_relationship_id, offer.current_proposed_by_uid);
  update brovik_sublet_offers
  set status = 'negotiating',
    current_round = round.round_number,
    current_amount = round.amount,
    completion_date = round.completion_date,
    current_proposed_by_uid = actor,
    updated_at = now()
  where id = offer.id;
end
$$;

create function guard_round() returns trigger
language plpgsql as $$
begin
  perform counter_offer(new, caller_uid());
  return new;
end
$$;

create trigger guard_round before insert on brovik_sublet_negotiation_rounds
  for each row when (is_written_by_phone()) execute function guard_round();
