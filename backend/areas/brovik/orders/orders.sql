create policy "businesses keep their orders" on brovik_orders
  for all using ((select caller_uid()) in (business_uid, tailor_uid));
-- Drafts may still change, go to another client or be deleted.
create policy "clients read theirs" on brovik_orders
  for select using (
    (select caller_uid()) in (client_uid, customer_uid) and not hidden_from_client and status <> 'draft'
  );
create policy "clients delete them from their own list" on brovik_orders
  for delete using ((select caller_uid()) in (client_uid, customer_uid));

grant insert (
  id, business_uid, tailor_uid, job_request_id, job_ref, service_request_id, transaction_origin, source,
  created_at_ms,
  serial_no, client_id, client_uid, client_name, client_phone, title, description, delivery_method,
  garment_type, global_garment_id, business_garment_id, garment_image, garment_snapshot, pieces,
  embroidery, lining, fabric_source, fabric_type, global_fabric_id, fabric_qty, fabric_photo,
  style_image, style_references, style_reference_snapshot, tryon_note, client_note, measurements,
  measurement_unit, subtotal, fabric_cost, apply_vat, vat_enabled_for_transaction, vat_amount,
  orvanta_service_charge_amount, fgc_amount, deposit_paid, policy_snapshot, status, handover_status,
  packaging_evidence_id, due_date_ms, fitting_date_ms, priority, assigned_tailor_id,
  assigned_tailor_name, assigned_at_ms, timeline, notifications, payload, updated_at_ms
), update (
  serial_no, client_id, client_uid, client_name, client_phone, title, description, delivery_method,
  garment_type, global_garment_id, business_garment_id, garment_image, garment_snapshot, pieces,
  embroidery, lining, fabric_source, fabric_type, global_fabric_id, fabric_qty, fabric_photo,
  style_image, style_references, style_reference_snapshot, tryon_note, client_note, measurements,
  measurement_unit, subtotal, fabric_cost, apply_vat, vat_enabled_for_transaction, vat_amount,
  orvanta_service_charge_amount, fgc_amount, deposit_paid, policy_snapshot, status, handover_status,
  packaging_evidence_id, due_date_ms, fitting_date_ms, priority, assigned_tailor_id,
  assigned_tailor_name, assigned_at_ms, timeline, notifications, payload, updated_at_ms
) on brovik_orders to anon;

alter publication supabase_realtime add table brovik_orders;

create trigger values_once before insert or update on brovik_orders
  for each row execute function keep_values_once(
    'payload', 'ownerUid', 'customerName', 'customerPhone', 'phone', 'acceptedRequestId', 'requestId', 'orderTitle',
    'notes', 'amount', 'fabricImage', 'piId', 'proformaNo', 'vanticEnabled', 'vanticPercent', 'vanticAmount',
    'disputeEligibilityExpiryTimestamp', 'returnEligibilityExpiryTimestamp'
  );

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

create function has_sent_invoice(job_id text) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (
    select from brovik_invoices where order_id = job_id and delivery_status = 'sent'
  )
$$;

-- With somebody who delivers it, or with the client.
create function has_left(handover_status text) returns boolean
language sql immutable as $$
  select handover_status in ('dispatched', 'pickup_handover', 'handed_over')
$$;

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
  if new.status not in ('draft', 'cancelled') then
    new.pi_v2_id := coalesce(new.pi_v2_id, 'PI-' || new.id);
  end if;
  new.balance := balance_of_order(new);
  new.balance_amount := new.balance;
  new.changed_at := clock_timestamp();
  return new;
end
$$;

-- Triggers run by name, so this one has the last word.
create trigger stamp_order before insert or update on brovik_orders
  for each row execute function stamp_order();
