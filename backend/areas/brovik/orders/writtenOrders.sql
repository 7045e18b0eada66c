-- What counts of the orders that phones write.

-- Columns that only the server writes.
create function receipt_columns() returns text[]
language sql immutable as $$
  select '{
    receipt_evidence_id, receipt_eligibility_started_at, receipt_source, receipt_fallback_at,
    receipt_fallback_source, receipt_fallback_proof, receipt_confirmed_at,
    dispute_eligibility_expires_at, return_eligibility_expires_at, delivered_at_ms, refunded_amount
  }'::text[]
$$;

create function price_columns() returns text[]
language sql immutable as $$
  select '{
    total_amount, gross_amount, subtotal, base_tailoring_amount, fabric_cost, apply_vat,
    vat_enabled_for_transaction, vat_amount, vat_pct, orvanta_service_charge_enabled,
    orvanta_service_charge_pct, orvanta_service_charge_amount, fgc_enabled, fgc_percent, fgc_amount,
    transaction_origin, service_charge_eligibility, currency, agreed_labour_amount,
    agreed_fabric_cost, agreed_total_amount
  }'::text[]
$$;

-- What the phone has changed, or null for all. Amounts only add up together.
create function changed_order_fields(payload jsonb) returns text[]
language sql immutable as $$
  select case when fields && amounts then fields || amounts else fields end
  from changed_fields(payload) fields, lateral (
    select price_columns()
      || array(select name_in_copy(name) from unnest(price_columns()) name)
      || '{amount, balance, balance_amount, balanceAmount, vanticEnabled, vanticPercent, vanticAmount}'
  ) together (amounts)
$$;

create function new_order(written brovik_orders) returns brovik_orders
language plpgsql stable as $$
declare
  blank brovik_orders;
  sale_id text := written.payload ->> 'marketAgreementId';
  -- Of the written columns, these go into the payload as they are now.
  changed text[] := '{
    order_id, serial_no, business_uid, tailor_uid, client_uid, customer_uid, job_request_id,
    agreed_labour_amount, agreed_fabric_cost, agreed_total_amount, labour_withdrawal_percent,
    fabric_withdrawal_percent, policy_snapshot, total_amount, paid_amount, deposit_paid
  }';
begin
  written := jsonb_populate_record(written, pick(to_jsonb(blank), receipt_columns()));
  -- Sales have these, and a receipt names either.
  if written.id like 'MAG-%' then
    raise exception 'This id belongs to a sale.';
  end if;
  written.order_id := written.id;
  written.business_uid := caller_uid();
  written.tailor_uid := caller_uid();
  written.hidden_from_client := false;
  written.made_at_ms := written.created_at_ms;
  written.created_at_ms := not_ahead(written.created_at_ms);
  written.updated_at_ms := not_ahead(written.updated_at_ms);
  if sale_id is not null then
    -- So it is the buyer's, and the only one.
    select request_id, total_amount, 0, 0,
      written.payload || jsonb_build_object('fulfilmentStatus', fulfilment_status)
    into written.job_request_id, written.total_amount, written.paid_amount, written.deposit_paid,
      written.payload
    from brovik_market_agreements
    where id = sale_id and seller_uid = written.business_uid;
    if not found then
      raise exception 'This sale isn''t there any more.' using errcode = 'PT404';
    end if;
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
  written.payload := with_columns(
    written.payload - '{cofraPayments, changedFields}'::text[],
    pick(to_jsonb(written), changed || receipt_columns())
  );
  return written;
end
$$;

-- Phones write whole orders, perhaps from an old copy: it takes back nothing that the client, the
-- wallet or the server have decided since.
create function changed_order(stored brovik_orders, written brovik_orders) returns brovik_orders
language plpgsql stable as $$
declare
  kept text[] := '{id, order_id, serial_no, business_uid, tailor_uid, job_request_id, created_at_ms}'
    || receipt_columns();
  rates text[] := '{vatPercent, policyVersion}';
  fields text[] := changed_order_fields(written.payload);
  is_sale boolean := stored.payload ->> 'marketAgreementId' is not null;
  is_older boolean := false;
  is_reopened boolean;
  is_handed_over boolean;
begin
  if fields is null then
    is_older := reopened_at(written) < reopened_at(stored) or moved_at(written) < moved_at(stored);
    is_reopened := reopened_at(written) > reopened_at(stored);
  else
    -- The phone didn't get the answer, and what it sends again may have been changed since. Only an
    -- opening that failed halfway left a draft.
    if stored.status <> 'draft' and 'timeline' = any (fields) and stored.timeline @> written.timeline then
      return stored;
    end if;
    written := with_changes(stored, written, 'payload', fields);
    is_reopened := 'reopenedAt' = any (fields);
  end if;
  is_reopened := is_reopened and written.status not in ('cancelled', 'delivered', 'draft');
  if is_reopened and is_refunded(stored) then
    raise exception 'The client has got the money back. Take a new order instead.' using errcode = 'PT409';
  end if;
  is_handed_over := has_left(written.handover_status)
    and written.handover_status is distinct from stored.handover_status;

  -- Clients may join Orvanta after their order was taken, and pay when they have it already.
  if stored.status = 'draft'
    or stored.client_uid is null and stored.status <> 'cancelled'
  then
    written.business_uid := stored.business_uid;
    written.job_request_id := coalesce(stored.job_request_id, written.job_request_id);
    written := with_client(written);
  else
    kept := kept || '{client_uid, customer_uid, labour_withdrawal_percent, fabric_withdrawal_percent}';
    if stored.job_request_id is not null and (
      labour_of(written) > labour_of(stored) or fabric_cost_of(written) > fabric_cost_of(stored)
    ) then
      written := with_approved_terms(jsonb_populate_record(written, pick(to_jsonb(stored), kept)));
    end if;
  end if;
  if is_sale or has_sent_invoice(stored.id) or is_paid_in_cofra(stored) then
    kept := kept || price_columns();
  end if;
  -- Nor does a deposit get smaller once the client knows what is left. Garments are paid for in Cofra only.
  if is_sale or is_paid_in_cofra(stored) or has_sent_invoice(stored.id)
    and greatest(written.paid_amount, written.deposit_paid) < greatest(stored.paid_amount, stored.deposit_paid)
  then
    kept := kept || '{
      paid_amount, deposit_paid, balance, balance_amount, payment_status, financial_status,
      withdrawal_status, approval_state, pi_status
    }';
  end if;
  if stored.packaging_evidence_id is not null then
    kept := kept || '{packaging_evidence_id}';
  end if;
  if is_older then
    kept := kept || '{
      status, handover_status, assigned_tailor_id, assigned_tailor_name, assigned_at_ms
    }';
  end if;
  written := jsonb_populate_record(written, pick(to_jsonb(stored), kept));

  if is_older or is_reopened then
    null;
  elsif stored.status in ('delivered', 'cancelled') then
    written.status := stored.status;
  elsif stored.receipt_confirmed_at is not null and (is_handed_over or written.status = 'delivered') then
    -- The client has confirmed the receipt before the order was reopened.
    written.status := case when is_handed_over then 'delivered' else stored.status end;
  elsif written.status = 'delivered' and has_account(stored.client_uid) then
    raise exception 'An order is delivered when its client confirms the receipt.';
  elsif written.status = 'cancelled' and stored.status <> 'draft' and has_money(stored)
    and not is_refunded(stored)
  then
    raise exception 'This order has been paid for, fully or in part. It can''t be cancelled any more.';
  elsif written.status = 'draft' and is_billed(stored) then
    written.status := stored.status;
  end if;
  if is_refunded(stored) and written.handover_status is distinct from stored.handover_status
    and written.handover_status not in ('production', 'ready')
  then
    raise exception 'The client has got the money back. This order isn''t packed or sent any more.'
      using errcode = 'PT409';
  end if;

  written.policy_snapshot := coalesce(written.policy_snapshot, '{}') - rates || case stored.status
    when 'draft' then known_rates(written.policy_snapshot) else pick(stored.policy_snapshot, rates)
  end || pick(stored.policy_snapshot, '{disputeReturnPolicy, disputeReturn}');
  if is_handed_over and not is_older then
    perform require_packing_film(
      written.packaging_evidence_id, 'order', stored.id, written.policy_snapshot
    );
  end if;
  written.hidden_from_client := stored.hidden_from_client;
  written.timeline := merge_entries(written.timeline, stored.timeline);
  written.notifications := merge_entries(written.notifications, stored.notifications);
  written.payload := with_columns(
    written.payload - '{changedFields, cofraPayments, marketAgreementId, fulfilmentStatus}'::text[],
    pick(to_jsonb(written), kept || '{
      client_uid, customer_uid, agreed_labour_amount, agreed_fabric_cost, agreed_total_amount,
      labour_withdrawal_percent, fabric_withdrawal_percent, status, policy_snapshot, timeline,
      notifications
    }')
  ) || jsonb_strip_nulls(jsonb_build_object(
    'amount', case when 'total_amount' = any (kept) then written.total_amount end,
    'reopenedAt', nullif(greatest(reopened_at(stored), reopened_at(written)), 0),
    'cofraPayments', stored.payload -> 'cofraPayments',
    -- Of a garment of the market, whose sale decides the rest.
    'marketAgreementId', stored.payload -> 'marketAgreementId',
    'fulfilmentStatus', stored.payload -> 'fulfilmentStatus'
  )) || jsonb_build_object(
    'productionNotes',
    merge_entries(written.payload -> 'productionNotes', stored.payload -> 'productionNotes'),
    'assignmentHistory',
    merge_entries(written.payload -> 'assignmentHistory', stored.payload -> 'assignmentHistory')
  );
  return written;
end
$$;

create function guard_order() returns trigger
language plpgsql as $$
declare
  unbilled text[] := '{draft, cancelled}';
begin
  if tg_op = 'UPDATE' then
    new := changed_order(old, new);
    if old.status = any (unbilled) and new.status <> all (unbilled) then
      perform require_free_request(new);
    end if;
    return new;
  end if;
  if is_stored(tg_table_name, new.id) then
    return new;
  end if;
  if 'id' <> all (changed_fields(new.payload)) or is_deleted_order(new) then
    raise exception 'This order has been deleted on another phone.' using errcode = 'PT404';
  end if;
  perform count_alone();
  perform lock_listing_of(new.job_request_id);
  new := new_order(new);
  if new.status <> all (unbilled) then
    perform require_free_request(new);
  end if;
  return new;
end
$$;

create trigger guard_order before insert or update on brovik_orders
  for each row when (is_written_by_phone()) execute function guard_order();
