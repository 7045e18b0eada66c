create policy "businesses follow their payments" on brovik_cofra_payments
  for select using (tailor_uid = (select caller_uid()));
create policy "both sides read receipts" on cofra_payment_receipts
  for select using (
    uid = (select caller_uid()) or metadata ->> 'tailorUid' = (select caller_uid())
  );
create policy "both sides read official invoices" on brovik_official_invoices
  for select using ((select caller_uid()) in (client_uid, tailor_uid));

alter publication supabase_realtime add table brovik_cofra_payments;

-- Pays the whole balance. A phone that has missed the answer gets the same one again.
create function cofra_pay_brovik_receivable(p_client_uid uuid, p_cofra_reference text) returns jsonb
language plpgsql security definer set search_path = public as $$
declare
  me uuid := require_own_id(p_client_uid);
  due cofra_receivables;
  payment brovik_cofra_payments;
begin
  perform keep_accounts(array[client_uid, tailor_uid]), lock_order(order_id)
  from cofra_receivables where cofra_reference = trim(p_cofra_reference);
  select * into due from cofra_receivables
  where cofra_reference = trim(p_cofra_reference) and client_uid = me::text and status <> 'created'
  for update;
  if due.id is null then
    raise exception 'There is no invoice with this reference for you.' using errcode = 'PT404';
  end if;
  select * into payment from brovik_cofra_payments where receivable_id = due.id::text;
  if payment.id is null then
    if due.status = 'cancelled' or due.balance = 0 then
      raise exception 'This invoice doesn’t have to be paid any more.' using errcode = 'PT409';
    end if;
    perform use_permit(me, due.cofra_reference, kobo(due.balance));
    perform require_money(me, kobo(due.balance));
    payment := pay_receivable(due);
  end if;
  return jsonb_build_object(
    'ok', true, 'amount', payment.amount, 'cofraReference', due.cofra_reference
  );
end
$$;

create function pay_receivable(due cofra_receivables) returns brovik_cofra_payments
language plpgsql as $$
declare
  amount bigint := kobo(due.balance);
  -- Of what the client pays. The business has had the deposit in cash.
  entitlement bigint := greatest(
    kobo(due.labour_amount + due.fabric_cost + due.delivery_fee - due.paid_amount), 0
  );
  payment brovik_cofra_payments;
begin
  perform move_money('pay', due.id::text, jsonb_build_object(
    'wallet:' || due.client_uid, -amount,
    'held:' || due.id, entitlement,
    'platform', amount - entitlement
  ));
  update cofra_receivables
  set status = 'paid_funds_governed',
    financial_status = 'paid_funds_governed',
    payment_status = 'paid',
    paid_amount = total,
    balance = 0,
    updated_at = now()
  where id = due.id;

  insert into brovik_cofra_payments (
    id, tailor_uid, amount, order_id, pi_id, pi_no, master_ref, receivable_id, payment
  ) values (
    'PAY-' || due.id, due.tailor_uid, due.balance, due.order_id, due.invoice_id, due.proforma_no,
    due.cofra_reference, due.id, jsonb_build_object(
      'amount', due.balance,
      'currency', due.currency,
      'createdAt', floor(extract(epoch from now()) * 1000),
      'paymentSource', 'cofra'
    )
  )
  returning * into payment;
  perform take_payment(to_jsonb(payment));
  perform issue_documents(due);
  perform hold_money(due, naira(entitlement));
  return payment;
end
$$;

-- What a client pays for. Orders of requests bear one title for all.
create function garment_of(job brovik_orders) returns text
language sql immutable as $$
  select coalesce(
    case when job.payload ->> 'marketAgreementId' is null then nullif(job.garment_type, '') end,
    nullif(nullif(job.title, 'Tailoring Order'), ''),
    nullif(job.garment_type, ''),
    'Tailoring Order'
  )
$$;

-- The official invoice and the receipt.
create function issue_documents(due cofra_receivables) returns void
language plpgsql as $$
declare
  job_no text := (select coalesce(serial_no, id) from brovik_orders where id = due.order_id);
  official_id text := 'OI-' || due.id;
  official_no text := 'INV-' || regexp_replace(coalesce(due.proforma_no, due.invoice_id), '^PI-', '');
  states jsonb := '{"status": "paid", "payment_status": "paid", "balance": 0}';
begin
  insert into brovik_official_invoices
  select made.* from brovik_invoices invoice cross join lateral jsonb_populate_record(
    null::brovik_official_invoices,
    to_jsonb(invoice) || states || jsonb_build_object(
      'id', official_id,
      'invoice_no', official_no,
      'source', 'cofra',
      'source_type', 'brovik_proforma',
      'source_reference', due.cofra_reference,
      'proforma_invoice_id', due.invoice_id,
      'proforma_no', due.proforma_no,
      'cofra_receivable_id', due.id,
      'master_ref', due.cofra_reference,
      'client_uid', due.client_uid,
      'client_name', due.client_name,
      'order_serial_no', job_no,
      'currency', due.currency,
      'paid_amount', due.total,
      'generated_at', now(),
      'updated_at', now(),
      -- Reports go by it.
      'payload', invoice.metadata
        || jsonb_build_object('createdAt', floor(extract(epoch from now()) * 1000))
    )
  ) made
  where invoice.id = due.invoice_id;

  insert into cofra_payment_receipts (uid, reference, amount, currency, metadata)
  values (due.client_uid, due.cofra_reference, due.balance, due.currency, jsonb_build_object(
    'receiptNo', replace(official_no, 'INV-', 'RCT-'),
    'clientUid', due.client_uid,
    'clientName', due.client_name,
    'orderId', due.order_id,
    'orderSerialNo', job_no,
    'tailorUid', due.tailor_uid,
    'businessName', due.tailor_name,
    'piId', due.invoice_id,
    'piNo', due.proforma_no,
    'officialInvoiceId', official_id,
    'invoiceNo', official_no,
    'sourceModule', 'brovik_manager'
  ));
end
$$;
