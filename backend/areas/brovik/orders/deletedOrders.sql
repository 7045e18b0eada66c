-- A request can be taken up again under the same id, and then leads to an order that was made at another time.
create function is_deleted_order(job brovik_orders) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (
    select from brovik_deleted_orders
    where id = job.id and job.created_at_ms in (created_at_ms, made_at_ms)
  )
$$;

create function remember_deleted_order() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  insert into brovik_deleted_orders (id, created_at_ms, made_at_ms)
  values (old.id, old.created_at_ms, old.made_at_ms)
  on conflict (id) do update
  set created_at_ms = excluded.created_at_ms, made_at_ms = excluded.made_at_ms, deleted_at = now();
  return null;
end
$$;

create trigger remember_deleted_order after delete on brovik_orders
  for each row execute function remember_deleted_order();

create function hide_order(job brovik_orders, client text) returns void
language plpgsql security definer set search_path = public as $$
begin
  update brovik_orders set hidden_from_client = true where id = job.id;
  perform hide_request(job.job_request_id, client);
end
$$;

-- An order comes back into its client's list with its request.
create function show_request_of_order() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  update brovik_job_requests set hidden_from = array_remove(hidden_from, new.client_uid)
  where id = new.job_request_id;
  return null;
end
$$;

create trigger show_request after update on brovik_orders
  for each row when (old.hidden_from_client and not new.hidden_from_client)
  execute function show_request_of_order();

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

-- After its order or sale was deleted. The client hears of that instead.
create function decline_request(request_id text) returns void
language sql as $$
  update brovik_job_requests
  set workflow_stage = 'rejected', status = 'rejected', negotiation_status = 'declined', updated_at = now()
  where id = request_id
$$;

-- The client, who was told of the order, waits for no other one. If they have got it, nothing was declined: its
-- request leaves both lists.
create function end_request_of(job brovik_orders) returns void
language plpgsql security definer set search_path = public as $$
declare
  ended text := (
    select id from brovik_job_requests
    where id = job.job_request_id and receiver_uid = job.business_uid and not is_purchase(payload)
      and not exists (select from brovik_orders where job_request_id = job.job_request_id and id <> job.id)
  );
begin
  if job.status = 'delivered' then
    -- Phones hear of changes, but not of what is hidden from them.
    update brovik_job_requests set updated_at = now() where id = ended;
    update brovik_job_requests set hidden_from = array[sender_uid, receiver_uid] where id = ended;
  else
    perform decline_request(ended);
  end if;
end
$$;

-- Another phone of the business had changes of the order, and takes it again.
create function take_up_request_of(job brovik_orders) returns void
language sql security definer set search_path = public as $$
  update brovik_job_requests
  set workflow_stage = 'technical_confirmed', status = 'accepted', negotiation_status = 'tailor_accepted',
    updated_at = now()
  where id = job.job_request_id and receiver_uid = caller_uid() and negotiation_status = 'declined'
    and not is_purchase(payload)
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
    if has_left(old.handover_status) and old.receipt_confirmed_at is null and not is_over(old)
      and not is_refunded(old)
    then
      raise exception 'This order is on its way to you. Delete it once you have confirmed the receipt.';
    end if;
    perform hide_order(old, caller_uid());
    return null;
  end if;
  if is_paid_in_cofra(old) or old.status <> 'draft' and has_money(old) then
    raise exception 'This order has been paid for, fully or in part. It can’t be deleted any more.';
  end if;
  perform delete_invoices_of(old);
  perform cancel_sale(old);
  if old.status <> 'draft' then
    perform end_request_of(old);
  end if;
  return old;
end
$$;

create trigger guard_order_deletion before delete on brovik_orders
  for each row when (is_written_by_phone()) execute function guard_order_deletion();
