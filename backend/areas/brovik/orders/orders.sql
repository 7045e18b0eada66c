create policy "businesses keep their orders" on brovik_orders
  for all using ((select caller_uid()) in (business_uid, tailor_uid));
-- Drafts may still change, go to another client or be deleted.
create policy "clients read theirs" on brovik_orders
  for select using (
    (select caller_uid()) in (client_uid, customer_uid) and not hidden_from_client and status <> 'draft'
  );
create policy "clients delete them from their own list" on brovik_orders
  for delete using ((select caller_uid()) in (client_uid, customer_uid));

alter publication supabase_realtime add table brovik_orders;

create trigger copy_order before update on brovik_orders
  for each row execute function update_copy('payload', 'hidden_from_client');

create function has_money(job brovik_orders) returns boolean
language sql immutable as $$
  select job.paid_amount > 0 or job.deposit_paid > 0 or is_paid_in_cofra(job)
$$;

create function is_paid_in_cofra(job brovik_orders) returns boolean
language sql immutable as $$
  select coalesce(job.payload -> 'cofraPayments', '[]') not in ('[]', 'null')
$$;

-- Nothing of what was paid in Cofra is left to the business.
create function is_refunded(job brovik_orders) returns boolean
language sql immutable as $$
  select is_paid_in_cofra(job) and job.payment_status = 'refunded'
$$;

-- In milliseconds, or 0.
create function reopened_at(job brovik_orders) returns numeric
language sql immutable as $$ select coalesce(as_number(job.payload ->> 'reopenedAt'), 0) $$;

-- When somebody last moved the order on, by the entries of its timeline.
create function moved_at(job brovik_orders) returns numeric
language sql immutable as $$
  select coalesce(max(as_number(entry ->> 'createdAt')), 0)
  from jsonb_array_elements(coalesce(job.timeline, '[]')) entry
  where entry ? 'status' or entry ->> 'type' in (
    'tailor_assignment', 'prepare_handover', 'packaging_evidence_complete', 'pickup_handover',
    'dispatched'
  )
$$;

-- Its payment, its cancelling and the sale of its garment's last piece wait for each other. All lock it here,
-- before its bills: the listing comes first, as that changes the orders of others, too.
create function lock_order(job_id text) returns brovik_orders
language plpgsql as $$
declare
  job brovik_orders;
begin
  perform from brovik_market_listings where id = (
    select listing_id from brovik_market_agreements sale
    join brovik_orders on sale.id = payload ->> 'marketAgreementId'
    where brovik_orders.id = job_id
  ) for update;
  select * into job from brovik_orders where id = job_id for update;
  return job;
end
$$;

-- Older records have it in the second column.
create function labour_of(job brovik_orders) returns numeric
language sql immutable as $$
  select greatest(coalesce(nullif(job.subtotal, 0), job.base_tailoring_amount), 0)
$$;

create function fabric_cost_of(job brovik_orders) returns numeric
language sql immutable as $$ select greatest(job.fabric_cost, 0) $$;

create function has_sent_invoice(job_id text) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (
    select from brovik_invoices where order_id = job_id and delivery_status = 'sent'
  )
$$;

-- Whether the client has its invoice or has paid. An opening that failed halfway has left no invoice.
create function is_billed(job brovik_orders) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (
    select from brovik_invoices where order_id = job.id and (delivery_status = 'sent' or has_money(job))
  )
$$;

-- The request that an order was made of, with the terms that its client has approved.
create function request_to(business text, request_id text) returns brovik_job_requests
language sql stable security definer set search_path = public as $$
  select * from brovik_job_requests where id = request_id and receiver_uid = business
$$;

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

-- An order of a request is billed to the request's sender, by the terms approved there.
create function with_approved_terms(written brovik_orders) returns brovik_orders
language plpgsql stable as $$
declare
  request brovik_job_requests := request_to(written.business_uid, written.job_request_id);
begin
  if request.id is null then
    raise exception 'The request of this order was not sent to you.';
  end if;
  if coalesce(request.negotiation_status, '') in ('', 'tailor_proposed') then
    raise exception 'The client has not approved the terms of this request yet.';
  end if;
  if labour_of(written) > request.labour_amount or fabric_cost_of(written) > coalesce(request.fabric_cost, 0)
  then
    raise exception 'The client has approved % for the work and % for fabric, and no more.',
      in_words(kobo(request.labour_amount)), in_words(kobo(coalesce(request.fabric_cost, 0)));
  end if;
  written.client_uid := request.sender_uid;
  written.agreed_labour_amount := request.labour_amount;
  written.agreed_fabric_cost := request.fabric_cost;
  written.agreed_total_amount := request.total_amount;
  written.labour_withdrawal_percent := request.labour_withdrawal_percent;
  written.fabric_withdrawal_percent := request.fabric_withdrawal_percent;
  return written;
end
$$;

-- One order at a time bills a request. Whether others do is looked up while the request is locked.
create function require_free_request(job brovik_orders) returns void
language plpgsql security definer set search_path = public as $$
begin
  perform from brovik_job_requests where id = job.job_request_id for update;
  if exists (
    select from brovik_orders
    where job_request_id = job.job_request_id and id <> job.id and status not in ('draft', 'cancelled')
  ) then
    raise exception 'There is another order for this request already.' using errcode = 'PT409';
  end if;
end
$$;

-- The ids of orders can be foretold from those of their requests and sales. Whoever took one first would lock
-- out the business that accepts the request.
create function is_named_after_another(job brovik_orders) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (
    select from brovik_job_requests
    where starts_with(job.id, 'BM-') and id = substr(job.id, 4) and id is distinct from job.job_request_id
  ) or exists (
    select from brovik_market_agreements
    where id = replace(job.id, 'BM-MKT-', 'MAG-') and id is distinct from job.payload ->> 'marketAgreementId'
  )
$$;

create function with_client(written brovik_orders) returns brovik_orders
language plpgsql stable as $$
begin
  if written.job_request_id is not null then
    written := with_approved_terms(written);
  end if;
  -- Clients without an account may have any other id. Some have had one.
  written.client_uid := case when has_account(written.client_uid) then written.client_uid end;
  if written.client_uid is not null then
    if not have_dealings(written.business_uid, written.client_uid) then
      raise exception 'Connect with this client first. Then the order shows in their Orvanta, too.';
    end if;
    perform require_reach(written.client_uid);
  end if;
  written.customer_uid := written.client_uid;
  return written;
end
$$;

-- With somebody who delivers it, or with the client.
create function has_left(handover_status text) returns boolean
language sql immutable as $$
  select handover_status in ('dispatched', 'pickup_handover', 'handed_over')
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
  written.created_at_ms := not_ahead(written.created_at_ms);
  written.updated_at_ms := not_ahead(written.updated_at_ms);
  if sale_id is not null then
    -- So it is the buyer's, and the only one.
    select request_id, total_amount, 0, 0
    into written.job_request_id, written.total_amount, written.paid_amount, written.deposit_paid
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

  -- Clients may join Orvanta after their order was taken.
  if stored.status = 'draft'
    or stored.client_uid is null and stored.status not in ('delivered', 'cancelled')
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

-- A request can be taken up again under the same id, and then leads to an order that was made later.
create function is_deleted_order(job brovik_orders) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (
    select from brovik_deleted_orders
    where id = job.id and job.created_at_ms < extract(epoch from deleted_at) * 1000
  )
$$;

create function remember_deleted_order() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  insert into brovik_deleted_orders (id) values (old.id)
  on conflict (id) do update set deleted_at = now();
  return null;
end
$$;

create trigger remember_deleted_order after delete on brovik_orders
  for each row execute function remember_deleted_order();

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
  new := new_order(new);
  if new.status <> all (unbilled) then
    perform require_free_request(new);
  end if;
  return new;
end
$$;

create trigger guard_order before insert or update on brovik_orders
  for each row when (is_written_by_phone()) execute function guard_order();

create function hide_order(job brovik_orders, client text) returns void
language plpgsql security definer set search_path = public as $$
begin
  update brovik_orders set hidden_from_client = true where id = job.id;
  perform hide_request(job.job_request_id, client);
end
$$;

-- Phones hear of changes, but not of what is deleted along with something else.
create function delete_invoices_of(job brovik_orders) returns void
language sql security definer set search_path = public as $$
  update brovik_invoices set updated_at = now() where order_id = job.id and tailor_uid = job.business_uid;
  delete from brovik_invoices where order_id = job.id and tailor_uid = job.business_uid
$$;

create function has_open_case(job brovik_orders) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (
    select from brovik_dispute_cases report
    where transaction_id in (job.id, job.payload ->> 'marketAgreementId') and is_open(report)
  )
$$;

create function guard_order_deletion() returns trigger
language plpgsql as $$
begin
  if has_open_case(old) then
    raise exception 'There is an open case about this order. Wait until the office has ended it.';
  end if;
  if caller_uid() <> old.business_uid then
    if has_money(old) and old.receipt_confirmed_at is null and old.status <> 'delivered'
      and not is_refunded(old)
    then
      raise exception 'You have paid for this order and not received it yet. Delete it afterwards.';
    end if;
    perform hide_order(old, caller_uid());
    return null;
  end if;
  if old.status <> 'draft' and has_money(old) then
    raise exception 'This order has been paid for, fully or in part. It can''t be deleted any more.';
  end if;
  perform delete_invoices_of(old);
  perform cancel_sale(old);
  return old;
end
$$;

create trigger guard_order_deletion before delete on brovik_orders
  for each row when (is_written_by_phone()) execute function guard_order_deletion();

-- What is left of the price. Of a cancelled order, or a garment that was sold to somebody else, nothing is.
create function balance_of_order(job brovik_orders) returns numeric
language sql immutable as $$
  select case
    when job.status = 'cancelled' or job.payload ->> 'fulfilmentStatus' = 'sold_out' then 0
    else greatest(job.total_amount - greatest(job.paid_amount, job.deposit_paid, 0), 0)
  end
$$;

create function stamp_order() returns trigger
language plpgsql as $$
begin
  new.balance := balance_of_order(new);
  new.balance_amount := new.balance;
  new.payload := with_columns(new.payload, pick(to_jsonb(new), '{balance, balance_amount}'));
  new.changed_at := clock_timestamp();
  return new;
end
$$;

-- Triggers run by name, so this one has the last word.
create trigger stamp_order before insert or update on brovik_orders
  for each row execute function stamp_order();
