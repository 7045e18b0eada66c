create policy "businesses read their invoices" on brovik_invoices
  for select using (tailor_uid = (select caller_uid()));
create policy "businesses write them" on brovik_invoices
  for insert with check (tailor_uid = (select caller_uid()));
create policy "businesses change them" on brovik_invoices
  for update using (tailor_uid = (select caller_uid()));
create policy "clients read those sent to them" on brovik_invoices
  for select using (
    client_uid = (select caller_uid()) and client_visible and delivery_status = 'sent'
  );

grant insert (
  id, order_id, order_serial_no, job_ref, serial_no, tailor_uid, tailor_name, tailor_phone,
  client_name, client_phone, document_type, lifecycle_status, delivery_status, client_visible,
  sent_in_app_at, items, subtotal, labour_amount, fabric_cost, vat_pct, vat_amount, total,
  deposit_paid, balance, currency, gross_amount, orvanta_service_charge_enabled,
  orvanta_service_charge_pct, orvanta_service_charge_amount, payment_lock,
  accounting_policy_source, fgc_enabled, fgc_percent, fgc_amount, fgc_basis, fgc_payer,
  fgc_charge_code, transaction_origin, service_charge_eligibility, financial_status,
  payment_status, withdrawal_status, approval_state, policy_snapshot, agreed_labour_amount,
  agreed_fabric_cost, agreed_total_amount, labour_withdrawal_percent, fabric_withdrawal_percent,
  negotiation_status, proposal_version, client_approved_at, tailor_accepted_at, metadata,
  created_at, updated_at
), update (
  order_serial_no, job_ref, serial_no, tailor_name, tailor_phone, client_name, client_phone,
  document_type, lifecycle_status, delivery_status, client_visible, sent_in_app_at, items,
  subtotal, labour_amount, fabric_cost, vat_pct, vat_amount, total, deposit_paid, balance,
  currency, gross_amount, orvanta_service_charge_enabled, orvanta_service_charge_pct,
  orvanta_service_charge_amount, payment_lock, accounting_policy_source, fgc_enabled, fgc_percent,
  fgc_amount, fgc_basis, fgc_payer, fgc_charge_code, transaction_origin,
  service_charge_eligibility, financial_status, payment_status, withdrawal_status, approval_state,
  policy_snapshot, agreed_labour_amount, agreed_fabric_cost, agreed_total_amount,
  labour_withdrawal_percent, fabric_withdrawal_percent, negotiation_status, proposal_version,
  client_approved_at, tailor_accepted_at, metadata, updated_at
) on brovik_invoices to anon;

create policy "both sides read receipts" on brovik_receipts
  for select using ((select caller_uid()) in (client_uid, tailor_uid));

alter publication supabase_realtime add table brovik_invoices;

create trigger copy_invoice before update on brovik_invoices
  for each row execute function update_copy('metadata');

-- The invoice's client is that of its order, or nobody.
create function client_of_order(job_id text, business text) returns text
language sql stable security definer set search_path = public as $$
  select client_uid from brovik_orders where id = job_id and business_uid = business
$$;

create function new_invoice(written brovik_invoices) returns brovik_invoices
language plpgsql stable as $$
begin
  perform require_right_id(written.id, 'PI-', 'PI-' || written.order_id);
  written.tailor_uid := caller_uid();
  written.client_uid := client_of_order(written.order_id, written.tailor_uid);
  while exists (
    select from brovik_invoices
    where tailor_uid = written.tailor_uid and serial_no = written.serial_no
  ) loop
    written.serial_no := count_on(written.serial_no);
  end loop;
  written.metadata := with_columns(
    written.metadata, pick(to_jsonb(written), '{tailor_uid, client_uid}')
  ) || jsonb_build_object('piNo', written.serial_no);
  return written;
end
$$;

create function is_paid(invoice brovik_invoices) returns boolean
language sql immutable as $$ select invoice.payment_status in ('paid', 'refunded') $$;

-- An invoice that the client has got stays as it is. What was paid and is due comes from the wallet.
create function changed_invoice(stored brovik_invoices, written brovik_invoices)
returns brovik_invoices
language plpgsql stable as $$
declare
  kept text[] := '{id, order_id, serial_no, tailor_uid, created_at}';
begin
  if stored.delivery_status = 'sent' then
    kept := kept || '{
      client_uid, delivery_status, client_visible, items, subtotal, labour_amount,
      fabric_cost, vat_pct, vat_amount, total, gross_amount, currency, orvanta_service_charge_enabled,
      orvanta_service_charge_pct, orvanta_service_charge_amount, fgc_enabled, fgc_percent, fgc_amount
    }';
  else
    written.client_uid := client_of_order(stored.order_id, stored.tailor_uid);
  end if;
  if written.delivery_status = 'sent' and stored.delivery_status <> 'sent'
    and written.client_uid is not null and not has_account(written.client_uid)
  then
    raise exception 'This client is no longer on Orvanta, so nobody would get the invoice.';
  end if;
  if is_paid(stored) then
    kept := kept || '{payment_lock, financial_status, withdrawal_status, approval_state}';
  end if;
  written := jsonb_populate_record(written, pick(to_jsonb(stored), kept));
  -- Sent once more, its client is told again.
  if written.sent_in_app_at > stored.sent_in_app_at is not true or is_paid(stored) then
    written.sent_in_app_at := coalesce(stored.sent_in_app_at, written.sent_in_app_at);
  end if;
  written.metadata := with_columns(
    written.metadata, pick(to_jsonb(written), kept || '{client_uid, sent_in_app_at}')
  ) || jsonb_build_object('piNo', written.serial_no, 'totalAmount', written.total);
  return written;
end
$$;

create function guard_invoice() returns trigger
language plpgsql as $$
begin
  if tg_op = 'UPDATE' then
    return changed_invoice(old, new);
  end if;
  if (lock_order(new.order_id)).business_uid = caller_uid() is not true then
    raise exception 'The order of this invoice does not exist any more.' using errcode = 'PT404';
  end if;
  if is_stored(tg_table_name, new.id) then
    return new;
  end if;
  perform count_alone();
  return new_invoice(new);
end
$$;

create trigger guard_invoice before insert or update on brovik_invoices
  for each row when (is_written_by_phone()) execute function guard_invoice();
