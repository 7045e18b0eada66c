-- What a client has paid is held until the order has arrived.

create function hold_money(due cofra_receivables, entitlement numeric) returns void
language plpgsql as $$
declare
  job brovik_orders;
begin
  select * into job from brovik_orders where id = due.order_id;
  insert into cofra_brovik_releases (
    receivable_id, cofra_reference, tailor_uid, pi_reference, job_reference, total_tailor_amount,
    initial_access_amount, cc_governance_status, metadata
  ) values (
    due.id, due.cofra_reference, due.tailor_uid, due.proforma_no, coalesce(job.job_ref, job.serial_no),
    entitlement, least(early_share_of(due), entitlement), 'not_required', jsonb_build_object(
      'orderId', job.id,
      'orderSerialNo', job.serial_no,
      'jobRef', job.job_ref,
      'piNo', due.proforma_no,
      'piId', due.invoice_id,
      'masterRef', due.cofra_reference
    )
  );
  -- Some clients pay after they have got the order.
  if is_received(due, job) then
    perform release_payment(due.id);
  end if;
end
$$;

-- Whether whoever has paid has received that order, for that price.
create function is_received(due cofra_receivables, job brovik_orders) returns boolean
language sql immutable as $$
  select coalesce(
    job.receipt_confirmed_at is not null and job.received_by = due.client_uid and due.total <= round(job.received_total, 2)
      and coalesce(job.received_bill, due.id) = due.id,
    false
  )
$$;

-- Call this when the buyer has confirmed the receipt of an order, or of a sale of the market: what is
-- still held goes into the business's wallet. Calling it again changes nothing.
create function release_payments_for(order_or_sale text) returns void
language plpgsql as $$
begin
  perform release_payment(id) from (
    select id from cofra_receivables due
    where status = 'paid_funds_governed' and (
      market_agreement_id = order_or_sale
      or order_id = order_or_sale and (select is_received(due, job) from brovik_orders job where job.id = due.order_id)
    )
    for update
  ) paid;
end
$$;

-- Whatever moves money of a payment locks it here, so that two don't wait for each other.
create function lock_release(paid_id uuid) returns cofra_brovik_releases
language plpgsql as $$
declare
  release cofra_brovik_releases;
begin
  perform from cofra_receivables where id = paid_id for update;
  select * into release from cofra_brovik_releases where receivable_id = paid_id for update;
  return release;
end
$$;

create function release_payment(paid_id uuid) returns void
language plpgsql as $$
declare
  job_id text := (select order_id from cofra_receivables where id = paid_id);
  release cofra_brovik_releases;
  held bigint;
begin
  perform lock_order(job_id);
  release := lock_release(paid_id);
  if release.wallet_transfer_state = 'returned' then
    return;
  end if;
  held := balance_of('held:' || paid_id);
  perform move_money('receipt', paid_id::text, jsonb_build_object(
    'held:' || paid_id, -held, 'wallet:' || release.tailor_uid, held
  ));
  update cofra_brovik_releases
  set wallet_transfer_state = 'transferred',
    initial_access_amount = total_tailor_amount,
    approved_wallet_amount = total_tailor_amount,
    updated_at = now()
  where id = release.id;
  update cofra_receivables set financial_status = 'released', updated_at = now() where id = paid_id;
  -- Its client reads there whether the money still waits.
  update brovik_orders set financial_status = 'released' where id = job_id;
  perform end_early_share(release.id, 'settled', 'The client has confirmed the receipt');
end
$$;

create function cofra_brovik_list_my_funds(p_session_token text) returns jsonb
language plpgsql stable security definer set search_path = public as $$
declare
  me uuid := require_session(p_session_token);
begin
  return jsonb_build_object(
    'releases', (
      select coalesce(jsonb_agg(to_jsonb(release) order by created_at desc), '[]')
      from cofra_brovik_releases release where tailor_uid = me::text
    ),
    'withdrawalRequests', (
      select coalesce(jsonb_agg(early_share_request(request) order by requested_at desc), '[]')
      from cofra_payout_requests request where uid = me and metadata ? 'releaseId'
    )
  );
end
$$;

-- The receipt itself releases the money. Asking for it once more changes nothing.
create function cofra_brovik_3i_govern_release(
  p_cofra_reference text, p_approved_by_uid uuid, p_policy_snapshot jsonb, p_metadata jsonb
) returns jsonb
language plpgsql security definer set search_path = public as $$
declare
  me text := require_own_id(p_approved_by_uid)::text;
  job_id text;
begin
  -- Most phones don't know the reference.
  select job.id into job_id from brovik_orders job
  where job.client_uid = me and job.receipt_confirmed_at is not null and (
    job.id = p_metadata ->> 'orderId'
    or job.id = (select order_id from cofra_receivables where cofra_reference = trim(p_cofra_reference))
  );
  if job_id is null then
    raise exception 'The money is released when you have confirmed the receipt of your order.'
      using errcode = 'PT409';
  end if;
  perform release_payments_for(job_id);
  return jsonb_build_object('ok', true);
end
$$;
