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

grant insert (id, order_id, tailor_uid, delivery_status, client_visible, sent_in_app_at),
  update (delivery_status, client_visible, sent_in_app_at, sent_sms_at, sent_sms_total)
  on brovik_invoices to anon;

create function brovik_view_invoice(p_id text) returns void
language sql security definer set search_path = public as $$
  update brovik_invoices set viewed_at = now()
  where id = p_id and client_uid = caller_uid() and client_visible and delivery_status = 'sent' and viewed_at is null;
$$;

create policy "both sides read receipts" on brovik_receipts
  for select using ((select caller_uid()) in (client_uid, tailor_uid));

alter publication supabase_realtime add table brovik_invoices;

create trigger values_once before insert or update on brovik_invoices
  for each row execute function keep_values_once(
    'metadata', 'status', 'piNo', 'receiverUid', 'businessUid', 'businessName', 'businessPhone', 'baseTailoringAmount',
    'tailoringAmount', 'totalAmount', 'paidAmount', 'vanticEnabled', 'vanticPercent', 'vanticAmount'
  );

-- An order has its invoice from when it is opened.
create function issue_invoice() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  number text;
begin
  if exists (select from brovik_invoices where id = new.pi_v2_id) then
    return null;
  end if;
  insert into brovik_invoices (id, order_id, tailor_uid) values (new.pi_v2_id, new.id, new.business_uid)
  returning serial_no into number;
  update brovik_market_agreements set pi_id = new.pi_v2_id, pi_no = number, updated_at = now()
  where id = new.payload ->> 'marketAgreementId';
  return null;
end
$$;

create trigger issue_invoice after insert or update on brovik_orders
  for each row when (new.pi_v2_id is not null) execute function issue_invoice();

create function new_invoice_no(business text) returns text
language plpgsql as $$
declare
  number text := concat('PI-', to_char(now(), 'YYYYMMDD-'), right(floor(extract(epoch from clock_timestamp()) * 1000)::text, 4));
begin
  perform pg_advisory_xact_lock(hashtext('numbers of ' || business));
  while exists (select from brovik_invoices where tailor_uid = business and serial_no = number) loop
    number := count_on(number);
  end loop;
  return number;
end
$$;

-- What it says is what its order says, until the client has it.
create function with_order(invoice brovik_invoices, job brovik_orders) returns brovik_invoices
language sql stable as $$
  select jsonb_populate_record(invoice, pick(to_jsonb(job), '{
    job_ref, client_uid, client_name, client_phone, subtotal, fabric_cost, vat_pct, vat_amount, gross_amount,
    orvanta_service_charge_enabled, orvanta_service_charge_pct, orvanta_service_charge_amount, fgc_enabled,
    fgc_percent, fgc_amount, transaction_origin
  }') || jsonb_build_object(
    'order_serial_no', job.serial_no,
    'tailor_name', business_name_of(job.business_uid),
    'tailor_phone', (select business_phone from brovik_business_profiles where owner_uid = job.business_uid),
    'labour_amount', job.subtotal,
    'total', job.total_amount,
    'currency', 'NGN',
    'metadata', coalesce((
      select jsonb_build_object(
        'orderKind', 'market_purchase', 'deliveryFee', delivery_fee, 'dgcPercent', dgc_percent, 'dgcAmount', dgc_amount
      )
      from brovik_market_agreements where id = job.payload ->> 'marketAgreementId'
    ), '{}') || jsonb_build_object(
      'clientId', job.client_id, 'garmentType', job.garment_type, 'description', job.description,
      'deliveryDate', job.due_date_ms, 'fittingDate', job.fitting_date_ms
    )
  ))
$$;

create function guard_invoice() returns trigger
language plpgsql as $$
begin
  if tg_op = 'INSERT' then
    if (lock_order(new.order_id)).business_uid = caller_uid() is not true then
      raise exception 'The order of this invoice does not exist any more.' using errcode = 'PT404';
    end if;
    if new.id <> 'PI-' || new.order_id then
      raise exception 'This id belongs to another record.';
    end if;
    return new;
  end if;
  if old.delivery_status = 'sent' then
    return old;
  end if;
  if new.sent_sms_at is distinct from old.sent_sms_at then
    new.sent_sms_at := now();
  end if;
  if new.delivery_status = 'sent' and new.client_uid is not null and not has_account(new.client_uid) then
    raise exception 'This client is no longer on Orvanta, so nobody would get the invoice.';
  end if;
  return new;
end
$$;

create trigger guard_invoice before insert or update on brovik_invoices
  for each row when (is_written_by_phone()) execute function guard_invoice();
