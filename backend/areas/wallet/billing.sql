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

-- A part of an amount. The client has seen what the business wrote, so that stays if only rounding is
-- between the two: where a total was typed in, its parts can't all be exact.
create function charged(amount numeric, percent numeric, written numeric) returns numeric
language sql immutable as $$
  select case
    when abs(written - amount * percent / 100) < 0.02 then written
    else coalesce(amount * percent / 100, 0)
  end
$$;

-- The charges of an order, by the version of the policy that it was made under.
create function with_order_charges(due cofra_receivables, job brovik_orders) returns cofra_receivables
language plpgsql stable as $$
declare
  policy jsonb := coalesce(
    brovik_policy_of(as_number(job.policy_snapshot ->> 'policyVersion')::int),
    (select to_jsonb(today) from brovik_policies today where id = 'default')
  );
  vat_percent numeric := coalesce(
    as_number(job.policy_snapshot ->> 'vatPercent'),
    (select as_number("vatPercent") from orvanta_global_settings where id = 'finance')
  );
  -- Who asked for the job in Orvanta is charged for it, whatever the business enters.
  is_remote boolean := job.job_request_id is not null or job.transaction_origin = 'orvanta_client';
begin
  due.labour_amount := labour_of(job);
  due.fabric_cost := fabric_cost_of(job);
  due.vat_amount := case when job.apply_vat or job.vat_enabled_for_transaction
    then charged(due.labour_amount, vat_percent, job.vat_amount) else 0 end;
  due.vantic_amount := case when is_remote
    then charged(
      due.labour_amount, (policy ->> 'vantic_percent')::numeric, job.orvanta_service_charge_amount
    ) else 0 end;
  -- Fabric that the client brings costs nothing.
  due.fgc_amount := case
    when is_remote and (policy -> 'fgc_enabled')::boolean
    then charged(due.fabric_cost, (policy ->> 'fgc_percent')::numeric, job.fgc_amount) else 0 end;
  due.delivery_fee := 0;
  due.dgc_amount := 0;
  due.paid_amount := greatest(job.deposit_paid, job.paid_amount, 0);
  return due;
end
$$;

-- Both sides have agreed on these.
create function with_sale_charges(due cofra_receivables, sale brovik_market_agreements)
returns cofra_receivables
language plpgsql immutable as $$
begin
  due.labour_amount := sale.agreed_garment_amount;
  due.fabric_cost := 0;
  due.vat_amount := coalesce(sale.vat_amount, 0);
  due.vantic_amount := coalesce(sale.vantic_amount, 0);
  due.fgc_amount := 0;
  due.delivery_fee := coalesce(sale.delivery_fee, 0);
  due.dgc_amount := coalesce(sale.dgc_amount, 0);
  due.paid_amount := 0;
  return due;
end
$$;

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
  due.client_uid := coalesce(job.client_uid, due.client_uid);
  if sale.id is not null then
    due := with_sale_charges(due, sale);
  elsif job.id is not null and due.market_agreement_id is null then
    due := with_order_charges(due, job);
  end if;
  due.total := due.labour_amount + due.fabric_cost + due.vat_amount + due.vantic_amount
    + due.fgc_amount + due.delivery_fee + due.dgc_amount;
  due.status := case
    when invoice.id is null then 'cancelled'
    else state_of_bill(
      due.order_id, invoice.delivery_status = 'sent' or due.status = 'sent_awaiting_payment'
    )
  end;
  due.updated_at := now();
  return with_balance(due);
end
$$;

-- What Orvanta sells has no business and no order. All that is paid for it stays with the platform.
create function is_from_orvanta(due cofra_receivables) returns boolean
language sql immutable as $$ select due.tailor_uid = '' $$;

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
  if new.status <> 'paid_funds_governed' and not is_from_orvanta(new) then
    return with_amounts(new);
  end if;
  return new;
end
$$;

create trigger guard_receivable before insert or update on cofra_receivables
  for each row execute function guard_receivable();

-- A business registers an invoice before it sends it, and again whenever it has missed the answer.
create function cofra_upsert_brovik_receivable(p_reference text, p_payload jsonb)
returns cofra_receivables
language plpgsql security definer set search_path = public as $$
declare
  me text := require_own_id(session_user_id())::text;
  bill text := nullif(trim(p_payload ->> 'invoice_id'), '');
  job brovik_orders;
  sale brovik_market_agreements;
  stored cofra_receivables;
begin
  if bill is null or nullif(trim(p_reference), '') is null then
    raise exception 'This invoice has no number yet. Open its order again.';
  end if;
  if coalesce(nullif(p_payload ->> 'currency', ''), 'NGN') <> 'NGN' then
    raise exception 'Cofra takes payments in naira only.';
  end if;
  if length(p_payload::text) > 20000 or length(p_reference || (p_payload ->> 'proforma_no')) > 300 then
    raise exception 'This invoice is too long.';
  end if;
  job := lock_order(p_payload ->> 'order_id');
  if job.business_uid = me is not true then
    raise exception 'The order of this invoice does not exist any more.' using errcode = 'PT404';
  end if;
  perform require_right_id(bill, 'PI-', 'PI-' || job.id);
  if job.status = 'cancelled' then
    raise exception 'This order is cancelled. Reopen it before you send its invoice.' using errcode = 'PT409';
  end if;
  if exists (
    select from cofra_receivables
    where invoice_id = bill and tailor_uid <> me or cofra_reference = trim(p_reference) and invoice_id <> bill
  ) or exists (
    select from brovik_invoices where id = bill and (tailor_uid <> me or order_id <> job.id)
  ) then
    raise exception 'This payment reference belongs to another invoice.' using errcode = '42501';
  end if;
  -- Where the business has missed an answer, the sale doesn't know its invoice yet. Later on, its steps lock it
  -- before the order.
  update brovik_market_agreements set pi_id = bill
  where id = job.payload ->> 'marketAgreementId' and seller_uid = me and pi_id is null;
  select * into sale from brovik_market_agreements
  where id = job.payload ->> 'marketAgreementId' and seller_uid = me;
  if sale.fulfilment_status = 'sold_out' then
    raise exception 'This garment has been sold to somebody else.' using errcode = 'PT409';
  end if;
  if sale.pi_id <> bill then
    raise exception 'This sale has another invoice already.' using errcode = 'PT409';
  end if;
  if not has_account(coalesce(sale.buyer_uid, job.client_uid)) then
    raise exception 'This client is not in Orvanta, and so can''t pay here.';
  end if;

  insert into cofra_receivables as due (
    cofra_reference, invoice_id, tailor_uid, client_uid, order_id, market_agreement_id, client_name,
    tailor_name, proforma_no, title, payload
  ) values (
    trim(p_reference), bill, me, coalesce(sale.buyer_uid, job.client_uid), job.id, sale.id,
    job.client_name, business_name_of(me), p_payload ->> 'proforma_no', garment_of(job), p_payload
  )
  on conflict (invoice_id) do update
  set client_uid = excluded.client_uid,
    client_name = excluded.client_name,
    tailor_name = excluded.tailor_name,
    proforma_no = excluded.proforma_no,
    title = excluded.title,
    payload = excluded.payload
  where due.status <> 'paid_funds_governed';
  select * into stored from cofra_receivables where invoice_id = bill;
  -- The client reads both.
  update brovik_orders set total_amount = stored.total
  where id = job.id and total_amount is distinct from stored.total;
  return stored;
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
language plpgsql as $$
begin
  perform update_bills(array[new.id]);
  return null;
end
$$;

create trigger update_bills after update on brovik_orders
  for each row when (
    (
      old.status = 'cancelled', old.status = 'draft', old.paid_amount, old.deposit_paid, old.subtotal,
      old.fabric_cost, old.total_amount, old.payload ->> 'fulfilmentStatus'
    ) is distinct from (
      new.status = 'cancelled', new.status = 'draft', new.paid_amount, new.deposit_paid, new.subtotal,
      new.fabric_cost, new.total_amount, new.payload ->> 'fulfilmentStatus'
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
