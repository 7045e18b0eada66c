-- A bill stands in three tables. Its invoice and its payment request say what the receivable says.

-- An invoice says the same as its receivable, whatever phones write. Without one, it follows its order.
create function with_payment(invoice brovik_invoices, due cofra_receivables) returns brovik_invoices
language plpgsql stable as $$
begin
  if due.id is null then
    due.total := invoice.total;
    due.paid_amount := coalesce(
      (select greatest(deposit_paid, paid_amount, 0) from brovik_orders where id = invoice.order_id), 0
    );
    due.status := state_of_bill(invoice.order_id, invoice.delivery_status = 'sent');
    due := with_balance(due);
  else
    invoice.total := due.total;
  end if;
  if due.status = 'paid_funds_governed' then
    invoice.financial_status := due.financial_status;
    -- The business may have lost its network after it had sent this to the wallet, and before it noted that.
    invoice.delivery_status := 'sent';
    invoice.client_visible := true;
  end if;
  if due.financial_status = 'returned' then
    due.status := 'cancelled';
    due.payment_status := 'refunded';
  end if;
  invoice.lifecycle_status := due.status;
  invoice.payment_status := due.payment_status;
  invoice.deposit_paid := due.paid_amount;
  invoice.balance := due.balance;
  invoice.metadata := invoice.metadata || jsonb_build_object(
    'refundedAmount', due.refunded_amount, 'cofraReference', due.cofra_reference
  );
  return invoice;
end
$$;

create function settle_invoice() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  job brovik_orders;
  due cofra_receivables;
begin
  select * into job from brovik_orders where id = new.order_id;
  if tg_op = 'INSERT' then
    new.serial_no := new_invoice_no(new.tailor_uid);
  end if;
  if job.id is not null and (
    tg_op = 'INSERT' or old.delivery_status <> 'sent' or new.sent_in_app_at is distinct from old.sent_in_app_at
  ) then
    new := with_order(new, job);
  elsif job.id is not null and job.client_uid is null then
    -- They have deleted their account, and pay the business itself.
    new.client_uid := null;
  end if;
  -- That of a former client doesn't count, nor of an order that was deleted and has been taken again.
  select * into due from cofra_receivables
  where invoice_id = new.id and (tg_op = 'UPDATE' or status <> 'cancelled')
    and (status = 'paid_funds_governed' or client_uid = job.client_uid or job.id is null);
  return with_payment(new, due);
end
$$;

-- Triggers run by name, so this one follows the guard.
create trigger settle_invoice before insert or update on brovik_invoices
  for each row execute function settle_invoice();

-- A payment request says the same as its receivable, whatever the business writes.
create function with_receivable(request cofra_requests, due cofra_receivables) returns cofra_requests
language plpgsql stable as $$
begin
  request.id := 'CFR-' || due.invoice_id;
  request.uid := due.client_uid;
  request.client_uid := due.client_uid;
  request.tailor_uid := due.tailor_uid;
  request.tailor_name := due.tailor_name;
  request.pi_id := due.invoice_id;
  request.pi_no := due.proforma_no;
  request.order_id := due.order_id;
  request.cofra_receivable_id := due.id;
  request.cofra_reference := due.cofra_reference;
  request.currency := due.currency;
  request.amount := due.total;
  request.paid_amount := due.paid_amount;
  request.balance := due.balance;
  request.status := case
    when due.status = 'cancelled' or due.financial_status = 'returned' then 'cancelled'
    when due.balance = 0 then 'paid'
    when due.paid_amount > 0 then 'part_paid'
    else 'pending'
  end;
  request.payment_status := case
    when due.financial_status = 'returned' then 'refunded'
    when request.status = 'part_paid' then 'partial'
    when request.status = 'pending' then 'unpaid'
    else request.status
  end;
  request.metadata := jsonb_build_object(
    'refundedAmount', due.refunded_amount,
    -- Paid, and the money still has to reach the business.
    'lifecycleStatus',
    case due.financial_status when 'paid_funds_governed' then 'paid_funds_governed' end
  );
  request.updated_at := now();
  return request;
end
$$;

create function settle_payment_request() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  due cofra_receivables;
begin
  select * into due from cofra_receivables where invoice_id = new.pi_id;
  if due.id is null then
    raise exception 'Cofra does not know this invoice yet. Send it again.' using errcode = 'PT404';
  end if;
  return with_receivable(new, due);
end
$$;

create trigger settle_payment_request before insert or update on cofra_requests
  for each row execute function settle_payment_request();

create function update_copies_of_receivable() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  update brovik_invoices set updated_at = now() where id = new.invoice_id;
  update cofra_requests set updated_at = now() where pi_id = new.invoice_id;
  return null;
end
$$;

create trigger update_copies after insert or update on cofra_receivables
  for each row execute function update_copies_of_receivable();
