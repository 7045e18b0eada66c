create policy "both sides read receivables" on cofra_receivables
  for select using (
    tailor_uid = (select caller_uid()) or client_uid = (select caller_uid()) and status <> 'created'
  );
create policy "businesses send them" on cofra_receivables
  for update using (tailor_uid = (select caller_uid()));

grant update (status) on cofra_receivables to anon;

create policy "both sides read payment requests" on cofra_requests
  for select using ((select caller_uid()) in (client_uid, tailor_uid));
create policy "businesses ask for payment" on cofra_requests
  for insert with check (tailor_uid = (select caller_uid()));
create policy "businesses ask again" on cofra_requests
  for update using (tailor_uid = (select caller_uid()));

grant insert (id, tailor_uid, pi_id, metadata), update (metadata) on cofra_requests to anon;

alter publication supabase_realtime add table cofra_receivables, cofra_requests;

-- Nobody pays for an order that is cancelled or gone, for a garment that was sold to somebody else, or to a
-- business that has left. Nor for a draft, which the business may still delete or give to another client.
create function state_of_bill(job_id text, is_sent boolean) returns text
language sql stable security definer set search_path = public as $$
  select coalesce((
    select case when is_sent and job.status <> 'draft' then 'sent_awaiting_payment' else 'created' end
    from brovik_orders job
    join ov_users on ov_users.id = as_uuid(job.business_uid)
    left join brovik_market_agreements sale on sale.id = job.payload ->> 'marketAgreementId'
    where job.id = job_id and job.status <> 'cancelled'
      and (job.payload ->> 'marketAgreementId' is null or sale.fulfilment_status <> 'sold_out')
  ), 'cancelled')
$$;

-- What is cancelled keeps its price, and nothing of it is due.
create function with_balance(due cofra_receivables) returns cofra_receivables
language plpgsql immutable as $$
begin
  due.balance := case due.status when 'cancelled' then 0 else greatest(due.total - due.paid_amount, 0) end;
  due.payment_status := case
    when due.status = 'cancelled' then 'cancelled'
    when due.paid_amount >= due.total then 'paid'
    when due.paid_amount > 0 then 'partial'
    else 'proforma_unpaid'
  end;
  return due;
end
$$;

-- Works out what is due now, if anything, from the order or the sale. Businesses state neither amounts nor
-- whether a bill counts.
create function with_amounts(due cofra_receivables) returns cofra_receivables
language plpgsql stable as $$
declare
  sale brovik_market_agreements;
  job brovik_orders;
  invoice brovik_invoices;
begin
  select * into sale from brovik_market_agreements where id = due.market_agreement_id;
  select * into job from brovik_orders where id = due.order_id;
  select * into invoice from brovik_invoices where id = due.invoice_id;
  if job.id is not null and (sale.id is not null or due.market_agreement_id is null) then
    job := with_charges(job);
    due.labour_amount := job.subtotal;
    due.fabric_cost := job.fabric_cost;
    due.vat_amount := job.vat_amount;
    due.vantic_amount := job.orvanta_service_charge_amount;
    due.fgc_amount := job.fgc_amount;
    due.delivery_fee := coalesce(sale.delivery_fee, 0);
    due.dgc_amount := coalesce(sale.dgc_amount, 0);
    due.paid_amount := greatest(job.deposit_paid, job.paid_amount);
  end if;
  due.total := due.labour_amount + due.fabric_cost + due.vat_amount + due.vantic_amount
    + due.fgc_amount + due.delivery_fee + due.dgc_amount;
  due.status := case
    -- Whoever loses their order loses its bill.
    when invoice.id is null or job.client_uid is distinct from due.client_uid then 'cancelled'
    else state_of_bill(
      due.order_id, invoice.delivery_status = 'sent' or due.status = 'sent_awaiting_payment'
    )
  end;
  due.updated_at := now();
  return with_balance(due);
end
$$;

-- The amounts of what is still open follow its order. Phones only say that they have sent it.
create function guard_receivable() returns trigger
language plpgsql as $$
begin
  if is_written_by_phone() then
    if old.status = 'created' and new.status = 'sent_awaiting_payment' then
      old.status := state_of_bill(old.order_id, true);
      old.updated_at := now();
    end if;
    return old;
  end if;
  return case when new.status = 'paid_funds_governed' then new else with_amounts(new) end;
end
$$;

create trigger guard_receivable before insert or update on cofra_receivables
  for each row execute function guard_receivable();

-- Lets the client of an order pay for it. Doing it again changes nothing that is paid.
create function register_bill(job brovik_orders, reference text) returns cofra_receivables
language plpgsql as $$
declare
  sale brovik_market_agreements;
  due cofra_receivables;
begin
  if job.business_uid = session_user_id()::text is not true then
    raise exception 'The order of this invoice does not exist any more.' using errcode = 'PT404';
  end if;
  if job.status = 'cancelled' then
    raise exception 'This order is cancelled. Reopen it before you send its invoice.' using errcode = 'PT409';
  end if;
  if job.status = 'draft' then
    raise exception 'Open this order before you send its invoice.' using errcode = 'PT409';
  end if;
  if not has_account(job.client_uid) then
    raise exception 'This client is not in Orvanta, and so can’t pay here.';
  end if;
  select * into sale from brovik_market_agreements where id = job.payload ->> 'marketAgreementId';
  if sale.fulfilment_status = 'sold_out' then
    raise exception 'This garment has been sold to somebody else.' using errcode = 'PT409';
  end if;
  if exists (
    select from cofra_receivables where cofra_reference = reference and order_id <> job.id
  ) then
    raise exception 'This payment reference belongs to another invoice.' using errcode = '42501';
  end if;
  -- Any change of an order issues its invoice. Some that are older than that have none.
  if not exists (select from brovik_invoices where id = job.pi_v2_id) then
    update brovik_orders set changed_at = now() where id = job.id returning * into job;
  end if;
  insert into cofra_receivables as stored (
    cofra_reference, invoice_id, tailor_uid, client_uid, order_id, market_agreement_id, client_name,
    tailor_name, proforma_no, title
  )
  select reference, id, tailor_uid, job.client_uid, job.id, sale.id, job.client_name, tailor_name, serial_no,
    garment_of(job)
  from brovik_invoices where id = job.pi_v2_id
  on conflict (invoice_id) do update
  set client_uid = excluded.client_uid,
    client_name = excluded.client_name,
    tailor_name = excluded.tailor_name,
    title = excluded.title
  where stored.status <> 'paid_funds_governed';
  select * into due from cofra_receivables where invoice_id = job.pi_v2_id;
  return due;
end
$$;

-- Other phones register an invoice before they send it, and again whenever they have missed the answer.
create function cofra_upsert_brovik_receivable(p_reference text, p_payload jsonb)
returns cofra_receivables
language plpgsql security definer set search_path = public as $$
declare
  job brovik_orders := lock_order(p_payload ->> 'order_id');
begin
  if p_payload ->> 'invoice_id' <> job.pi_v2_id then
    raise exception 'This id belongs to another record.';
  end if;
  if length(p_payload::text) > 20000 or length(p_reference) > 300 then
    raise exception 'This invoice is too long.';
  end if;
  if coalesce(nullif(p_payload ->> 'currency', ''), 'NGN') <> 'NGN' then
    raise exception 'Cofra takes payments in naira only.';
  end if;
  return register_bill(job, trim(p_reference));
end
$$;

-- The client can read the invoice, and pay it. Whoever has joined Orvanta after their order was taken becomes its client.
create function brovik_send_invoice(p_order_id text, p_client_uid text) returns brovik_invoices
language plpgsql security definer set search_path = public as $$
declare
  job brovik_orders;
  invoice brovik_invoices;
  due cofra_receivables;
begin
  perform keep_accounts(array[p_client_uid]);
  job := lock_order(p_order_id);
  if job.client_uid is null and job.business_uid = caller_uid() then
    job.client_uid := p_client_uid;
    job := with_client(job);
    update brovik_orders set client_uid = job.client_uid, customer_uid = job.client_uid where id = job.id;
  end if;
  due := register_bill(job, concat('VURE-PF-', to_char(now(), 'YYYYMMDD-'), upper(left(md5(random()::text), 8))));
  update brovik_invoices
  set delivery_status = 'sent',
    client_visible = true,
    sent_in_app_at = case due.status when 'paid_funds_governed' then sent_in_app_at else now() end,
    updated_at = now()
  where id = due.invoice_id returning * into invoice;
  insert into cofra_requests (id, pi_id) values ('CFR-' || due.invoice_id, due.invoice_id) on conflict (id) do nothing;
  return invoice;
end
$$;

-- Whatever changes what is due only touches the bills, and these work out the rest.
create function update_bills(jobs text[]) returns void
language sql security definer set search_path = public as $$
  update cofra_receivables set updated_at = now()
  where order_id = any (jobs) and status <> 'paid_funds_governed';
  update brovik_invoices set updated_at = now()
  where order_id = any (jobs)
    and id not in (select invoice_id from cofra_receivables where order_id = any (jobs));
$$;

create function update_bills_of_order() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform update_bills(array[new.id]);
  -- With a new price, the invoice goes out once more.
  if new.total_amount <> old.total_amount then
    update brovik_invoices set sent_in_app_at = now() where order_id = new.id and delivery_status = 'sent';
  end if;
  return null;
end
$$;

create trigger update_bills after update on brovik_orders
  for each row when (
    (
      old.status = 'cancelled', old.status = 'draft', old.client_uid, old.paid_amount, old.deposit_paid,
      old.subtotal, old.fabric_cost, old.total_amount, old.payload ->> 'fulfilmentStatus'
    ) is distinct from (
      new.status = 'cancelled', new.status = 'draft', new.client_uid, new.paid_amount, new.deposit_paid,
      new.subtotal, new.fabric_cost, new.total_amount, new.payload ->> 'fulfilmentStatus'
    )
  )
  execute function update_bills_of_order();

create function update_bills_of_business() returns trigger
language plpgsql as $$
begin
  perform update_bills(array(select id from brovik_orders where business_uid = old.id::text));
  return null;
end
$$;

create trigger update_bills after delete on ov_users
  for each row execute function update_bills_of_business();

create function update_bill_of_invoice() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  update cofra_receivables set updated_at = now()
  where invoice_id = coalesce(new.id, old.id) and status <> 'paid_funds_governed';
  return null;
end
$$;

create trigger update_bill_with_invoice after insert or delete on brovik_invoices
  for each row execute function update_bill_of_invoice();
create trigger update_bill after update on brovik_invoices
  for each row when (old.delivery_status is distinct from new.delivery_status)
  execute function update_bill_of_invoice();
