-- What counts of the orders that phones write.

create function new_order(written brovik_orders) returns brovik_orders
language plpgsql stable as $$
declare
  sale_id text := written.payload ->> 'marketAgreementId';
  sale brovik_market_agreements;
begin
  -- Sales have these, and a receipt names either.
  if written.id like 'MAG-%' then
    raise exception 'This id belongs to a sale.';
  end if;
  written.order_id := written.id;
  written.business_uid := caller_uid();
  written.tailor_uid := caller_uid();
  written.made_at_ms := written.created_at_ms;
  written.created_at_ms := not_ahead(written.created_at_ms);
  if sale_id is not null then
    select * into sale from brovik_market_agreements where id = sale_id and seller_uid = written.business_uid;
    if sale.id is null then
      raise exception 'This sale isn’t there any more.' using errcode = 'PT404';
    end if;
    -- Two phones of the seller may accept at once, and write the same order.
    if exists (
      select from brovik_orders where payload ->> 'marketAgreementId' = sale_id and id <> written.id
    ) then
      raise exception 'There is another order for this sale already.' using errcode = 'PT409';
    end if;
    written.job_request_id := sale.request_id;
    written.deposit_paid := 0;
  end if;
  if is_named_after_another(written) then
    raise exception 'This id belongs to another record.';
  end if;
  written := with_client(written);
  if written.status = 'delivered' and written.client_uid is not null then
    raise exception 'An order is delivered when its client confirms the receipt.';
  end if;
  written.policy_snapshot := coalesce(written.policy_snapshot, '{}') || frozen_dispute_policy('order')
    || known_rates(written.policy_snapshot);
  if has_left(written.handover_status) then
    perform require_packing_film(null, 'order', written.id, written.policy_snapshot);
  end if;
  while exists (
    select from brovik_orders
    where business_uid = written.business_uid and serial_no = written.serial_no
  ) loop
    written.serial_no := count_on(written.serial_no);
  end loop;
  written.payload := written.payload - 'cofraPayments' || jsonb_build_object('fulfilmentStatus', sale.fulfilment_status);
  return with_charges(written);
end
$$;

-- Older phones write whole orders, perhaps from an old copy. Others name what they have changed. What the server
-- or the client have decided since stays, as phones have no right to those columns.
create function changed_order(stored brovik_orders, written brovik_orders) returns brovik_orders
language plpgsql stable as $$
declare
  fields text[] := changed_fields(written.payload);
  price text[] := '{
    subtotal, fabric_cost, apply_vat, vat_enabled_for_transaction, vat_amount, orvanta_service_charge_amount, fgc_amount
  }';
  is_sale boolean := stored.payload ? 'marketAgreementId';
  is_sent boolean := has_sent_invoice(stored.id);
  kept text[] := '{}';
begin
  if fields is not null then
    -- The phone didn't get the answer, and what it sends again may have been changed since.
    if stored.status <> 'draft' and 'timeline' = any (fields) and stored.timeline @> written.timeline then
      return stored;
    end if;
    -- Amounts only add up together.
    written := with_changes(stored, written, 'payload', fields || case when fields && price then price end);
  end if;
  written.payload := written.payload || jsonb_build_object(
    'productionNotes', merge_entries(written.payload -> 'productionNotes', stored.payload -> 'productionNotes'),
    'assignmentHistory', merge_entries(written.payload -> 'assignmentHistory', stored.payload -> 'assignmentHistory'),
    -- The wallet and the sale decide these.
    'cofraPayments', stored.payload -> 'cofraPayments',
    'marketAgreementId', stored.payload -> 'marketAgreementId',
    'fulfilmentStatus', stored.payload -> 'fulfilmentStatus'
  );
  written.packaging_evidence_id := coalesce(stored.packaging_evidence_id, written.packaging_evidence_id);
  written := with_step(stored, written);

  if is_over(stored) and is_over(written) then
    if fields && '{description, due_date_ms, fitting_date_ms, priority, subtotal, assigned_tailor_id}' then
      raise exception 'This order is % by now. Reopen it first, then change it.', stored.status using errcode = 'PT409';
    end if;
    written := jsonb_populate_record(stored, pick(
      to_jsonb(written),
      '{client_uid, timeline, notifications, payload, updated_at_ms}'::text[]
        -- Some pay in cash when they have it.
        || case stored.status when 'delivered' then '{deposit_paid}'::text[] end
    ));
  end if;
  -- The client has paid a part of it, or received the order for this price.
  if is_sale or is_sent and stored.deposit_paid > 0 or is_paid_in_cofra(stored) or written.receipt_confirmed_at is not null then
    kept := kept || price;
  end if;
  -- Nor does a deposit get smaller once the client knows what is left, or has the order. Of who isn't in Orvanta,
  -- the business may note that they got their money back, which no old copy says. Garments are paid for in Cofra only.
  if is_sale or is_paid_in_cofra(stored)
    or (is_sent or stored.status = 'delivered') and written.deposit_paid < stored.deposit_paid
      and (fields is null or stored.client_uid is not null)
  then
    if fields && '{deposit_paid}' and written.deposit_paid < stored.deposit_paid then
      raise exception 'The client sees in Orvanta what they have paid, so it stays.' using errcode = 'PT409';
    end if;
    kept := kept || '{deposit_paid}';
  end if;
  -- Clients may join Orvanta after their order was taken, and pay when they have it already.
  if stored.status = 'cancelled' or is_sent or stored.client_uid is not null and stored.status <> 'draft' then
    kept := kept || '{client_uid}';
  end if;
  written := jsonb_populate_record(written, pick(to_jsonb(stored), kept));
  if not has_account(written.client_uid) then
    -- They have left while it was cancelled.
    written.client_uid := null;
  end if;
  if 'client_uid' <> all (kept) then
    written := with_client(written);
  elsif stored.job_request_id is not null and 'subtotal' <> all (kept) then
    perform approved_request(written);
  end if;

  written.policy_snapshot := coalesce(stored.policy_snapshot, '{}')
    || case stored.status when 'draft' then known_rates(written.policy_snapshot) else '{}' end;
  if 'subtotal' <> all (kept) then
    written := with_charges(written);
  end if;
  written.timeline := merge_entries(written.timeline, stored.timeline);
  written.notifications := merge_entries(written.notifications, stored.notifications);
  return written;
end
$$;

create function is_over(job brovik_orders) returns boolean
language sql immutable as $$ select job.status in ('delivered', 'cancelled') $$;

create function guard_order() returns trigger
language plpgsql as $$
declare
  unbilled text[] := '{draft, cancelled}';
begin
  if tg_op = 'INSERT' and is_stored(tg_table_name, new.id) then
    return new;
  end if;
  -- NaN is larger than all numbers.
  if least(new.subtotal, new.fabric_cost, new.deposit_paid) < 0
    or greatest(new.subtotal, new.fabric_cost, new.deposit_paid) > 1e11
  then
    raise exception 'Amounts can’t be below zero, or that large.';
  end if;
  new.deposit_paid := round(new.deposit_paid, 2);
  if tg_op = 'INSERT' then
    if 'id' <> all (changed_fields(new.payload)) or is_deleted_order(new) then
      raise exception 'This order has been deleted on another phone.' using errcode = 'PT404';
    end if;
    perform count_alone();
    perform lock_bargain(new.job_request_id);
    perform take_up_request_of(new);
    new := new_order(new);
  else
    new := changed_order(old, new);
  end if;
  new.payload := new.payload - 'changedFields';
  new.updated_at_ms := not_ahead(new.updated_at_ms);
  new.customer_uid := new.client_uid;
  if not is_paid_in_cofra(new) then
    new.paid_amount := new.deposit_paid;
  end if;
  -- Who isn't in Orvanta pays the taxes in cash, too, and may join afterwards.
  if (new.deposit_paid, new.subtotal, new.fabric_cost) is distinct from (old.deposit_paid, old.subtotal, old.fabric_cost)
    and new.deposit_paid > (
      case when new.client_uid is null then new.total_amount else new.subtotal + new.fabric_cost end
    ) and not is_paid_in_cofra(new)
  then
    raise exception 'The deposit is more than the work and the fabric cost.';
  end if;
  if new.status <> all (unbilled) and (tg_op = 'INSERT' or old.status = any (unbilled)) then
    perform require_free_request(new);
  end if;
  return new;
end
$$;

create trigger guard_order before insert or update on brovik_orders
  for each row when (is_written_by_phone()) execute function guard_order();
