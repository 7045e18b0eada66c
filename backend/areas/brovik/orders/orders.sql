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
  id, serial_no, business_uid, tailor_uid, client_id, client_uid, customer_uid, job_request_id,
  job_ref, client_name, client_phone, fabric_cost, measurement_id, measurements, measurement_unit,
  service_request_id, title, description, garment_type, pieces, embroidery, lining, fabric_source,
  fabric_type, global_fabric_id, fabric_qty, delivery_method, fabric_photo, style_image,
  style_references, style_reference_snapshot, tryon_note, client_note, global_garment_id,
  business_garment_id, garment_image, garment_snapshot, items, total_amount, deposit_paid,
  gross_amount, subtotal, base_tailoring_amount, apply_vat, vat_enabled_for_transaction,
  vat_amount, vat_pct, orvanta_service_charge_enabled, orvanta_service_charge_pct,
  orvanta_service_charge_amount, vantic_basis, vantic_payer, vantic_label, fgc_enabled,
  fgc_percent, fgc_amount, fgc_basis, fgc_payer, fgc_charge_code, accounting_policy_source,
  transaction_origin, service_charge_eligibility, currency, notifications, pi_v2_id, pi_status,
  workflow_stage, paid_amount, status, production_status, payment_status, financial_status,
  withdrawal_status, approval_state, policy_snapshot, handover_status, packaging_evidence_id,
  agreed_labour_amount, agreed_fabric_cost, agreed_total_amount, labour_withdrawal_percent,
  fabric_withdrawal_percent, negotiation_status, proposal_version, client_approved_at,
  tailor_accepted_at, due_date_ms, fitting_date_ms, priority, assigned_tailor_id,
  assigned_tailor_name, assigned_at_ms, timeline, source, payload, created_at_ms, updated_at_ms
), update (
  serial_no, client_id, client_uid, customer_uid, job_request_id, job_ref, client_name,
  client_phone, fabric_cost, measurement_id, measurements, measurement_unit, service_request_id,
  title, description, garment_type, pieces, embroidery, lining, fabric_source, fabric_type,
  global_fabric_id, fabric_qty, delivery_method, fabric_photo, style_image, style_references,
  style_reference_snapshot, tryon_note, client_note, global_garment_id, business_garment_id,
  garment_image, garment_snapshot, items, total_amount, deposit_paid, gross_amount, subtotal,
  base_tailoring_amount, apply_vat, vat_enabled_for_transaction, vat_amount, vat_pct,
  orvanta_service_charge_enabled, orvanta_service_charge_pct, orvanta_service_charge_amount,
  vantic_basis, vantic_payer, vantic_label, fgc_enabled, fgc_percent, fgc_amount, fgc_basis,
  fgc_payer, fgc_charge_code, accounting_policy_source, transaction_origin,
  service_charge_eligibility, currency, notifications, pi_v2_id, pi_status, workflow_stage,
  paid_amount, status, production_status, payment_status, financial_status, withdrawal_status,
  approval_state, policy_snapshot, handover_status, packaging_evidence_id, agreed_labour_amount,
  agreed_fabric_cost, agreed_total_amount, labour_withdrawal_percent, fabric_withdrawal_percent,
  negotiation_status, proposal_version, client_approved_at, tailor_accepted_at, due_date_ms,
  fitting_date_ms, priority, assigned_tailor_id, assigned_tailor_name, assigned_at_ms, timeline,
  source, payload, updated_at_ms
) on brovik_orders to anon;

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
