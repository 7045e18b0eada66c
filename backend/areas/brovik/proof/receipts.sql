-- Only the buyer can say that something has arrived, with a film of opening it. That releases the money
-- and begins the time for complaints and returns. The server's clock counts.

create function has_own_film(film_id text, kind text, transaction_type text, transaction_id text)
returns boolean
language sql stable as $$
  select exists (
    select from brovik_transaction_evidence film
    where film.id = film_id and film.evidence_type = kind and film.created_by_uid = caller_uid()
      and film.transaction_type = has_own_film.transaction_type
      and transaction_id = case has_own_film.transaction_type
        when 'order' then film.order_id else film.market_agreement_id
      end
  )
$$;

-- Nothing leaves a business before its packing was filmed, unless the transaction's rules say so.
create function require_packing_film(
  film_id text, transaction_type text, transaction_id text, snapshot jsonb
) returns void
language plpgsql stable as $$
declare
  rule text := 'tbOriginalPackagingVideoRequired';
  is_required boolean := coalesce(
    snapshot #> array['disputeReturn', 'evidenceRequirements', rule],
    (select dispute_return_policy #> array['evidence', rule] from brovik_policies where id = 'default'),
    'true'
  ) <> 'false';
begin
  if is_required
    and not has_own_film(film_id, 'tb_original_packaging_video', transaction_type, transaction_id)
  then
    raise exception 'Record and upload the packaging video first.';
  end if;
end
$$;

-- The rules that were frozen with the transaction, with the times that the receipt begins.
create function begin_periods(snapshot jsonb, received timestamptz) returns jsonb
language sql immutable as $$
  select snapshot || jsonb_build_object('disputeReturn', rules || jsonb_build_object(
    'receiptTimestamp', received,
    'disputeEligibilityExpiryTimestamp', dispute_end,
    'returnEligibilityExpiryTimestamp', return_end,
    'eligibilityExpiryTimestamp', greatest(dispute_end, return_end)
  ))
  from (
    select rules,
      received + (rules ->> 'applicableDisputePeriodHours')::numeric * interval '1 hour' as dispute_end,
      received + (rules ->> 'applicableReturnPeriodHours')::numeric * interval '1 hour' as return_end
    from (select coalesce(snapshot -> 'disputeReturn', '{}') as rules) frozen
  ) periods
$$;

create function period_end(snapshot jsonb, name text) returns timestamptz
language sql stable as $$
  select (snapshot #>> array['disputeReturn', name || 'EligibilityExpiryTimestamp'])::timestamptz
$$;

create function brovik_confirm_order_receipt(
  p_order_id text, p_evidence_id text, p_receipt_at timestamptz
) returns jsonb
language plpgsql security definer set search_path = public as $$
declare
  job brovik_orders;
  received timestamptz := date_trunc('milliseconds', now());
  received_ms bigint := extract(epoch from received) * 1000;
  rules jsonb;
begin
  select * into job from brovik_orders
  where id = p_order_id and client_uid = caller_uid() for update;
  if job.id is null then
    raise exception 'This order isn’t there any more.' using errcode = 'PT404';
  end if;
  -- What a client has taken over the counter, before they were on Orvanta, needs no film.
  if job.receipt_confirmed_at is null then
    if job.status <> 'delivered' and not has_left(job.handover_status) then
      raise exception 'The tailor hasn’t handed this order over yet.' using errcode = 'PT409';
    end if;
    if job.status <> 'delivered'
      and not has_own_film(p_evidence_id, 'ic_receipt_opening_video', 'order', job.id)
    then
      raise exception 'Record and upload the opening/receipt video before confirming receipt.';
    end if;
    rules := begin_periods(coalesce(job.policy_snapshot, '{}'), received);
    update brovik_orders
    set status = 'delivered',
      receipt_evidence_id = case when status <> 'delivered' then p_evidence_id end,
      receipt_source = 'client_confirmation',
      receipt_confirmed_at = received,
      receipt_eligibility_started_at = received,
      received_by = client_uid,
      received_total = total_amount,
      received_bill = (select id from cofra_receivables where order_id = job.id and client_uid = job.client_uid),
      delivered_at_ms = case when status = 'delivered' then delivered_at_ms else received_ms end,
      policy_snapshot = rules,
      dispute_eligibility_expires_at = period_end(rules, 'dispute'),
      return_eligibility_expires_at = period_end(rules, 'return'),
      timeline = merge_entries(timeline, jsonb_build_array(jsonb_build_object(
        'id', 'TL-receipt-' || job.id,
        'type', 'receipt_confirmed',
        'title', 'Receipt confirmed by the client',
        'status', 'delivered',
        'createdAt', received_ms
      ))),
      updated_at_ms = received_ms
    where id = job.id
    returning * into job;
  end if;
  -- A payment may have come in since.
  perform release_payments_for(job.id);
  return jsonb_build_object(
    'orderId', job.id,
    'receiptEvidenceId', job.receipt_evidence_id,
    'receiptConfirmedAt', job.receipt_confirmed_at
  );
end
$$;

create function brovik_confirm_market_receipt(
  p_agreement_id text, p_evidence_id text, p_receipt_at timestamptz
) returns jsonb
language plpgsql security definer set search_path = public as $$
declare
  sale brovik_market_agreements;
  received timestamptz := date_trunc('milliseconds', now());
  rules jsonb;
begin
  select * into sale from brovik_market_agreements
  where id = p_agreement_id and buyer_uid = caller_uid() for update;
  if sale.id is null then
    raise exception 'This purchase isn’t there any more.' using errcode = 'PT404';
  end if;
  if sale.receipt_confirmed_at is null then
    if sale.fulfilment_status <> 'in_transit' then
      raise exception 'The seller hasn’t sent this garment yet.' using errcode = 'PT409';
    end if;
    if not has_own_film(p_evidence_id, 'ic_receipt_opening_video', 'market', sale.id) then
      raise exception 'Record and upload the opening/receipt video before confirming receipt.';
    end if;
    rules := begin_periods(coalesce(sale.policy_snapshot, '{}'), received);
    update brovik_market_agreements
    set fulfilment_status = 'delivered',
      receipt_evidence_id = p_evidence_id,
      receipt_source = 'client_confirmation',
      receipt_confirmed_at = received,
      receipt_eligibility_started_at = received,
      received_at = received,
      delivered_at = received,
      policy_snapshot = rules,
      dispute_eligibility_expires_at = period_end(rules, 'dispute'),
      return_eligibility_expires_at = period_end(rules, 'return'),
      updated_at = now()
    where id = sale.id
    returning * into sale;
  end if;
  perform release_payments_for(sale.id);
  return jsonb_build_object(
    'agreementId', sale.id,
    'receiptEvidenceId', sale.receipt_evidence_id,
    'receiptConfirmedAt', sale.receipt_confirmed_at
  );
end
$$;

-- Until when the caller can complain or give something back. Null before the receipt.
create function brovik_get_transaction_eligibility(p_transaction_type text, p_transaction_id text)
returns jsonb
language sql stable security definer set search_path = public as $$
  select jsonb_build_object(
    'disputeEligible', has_case or dispute_end is null or dispute_end >= now(),
    'disputeEligibilityExpiryTimestamp', dispute_end,
    'returnEligible', has_case or return_end >= now(),
    'returnEligibilityExpiryTimestamp', return_end,
    'eligibilityPreservedByActiveCase', has_case,
    'serverNow', now()
  )
  from (
    select receipt_confirmed_at as received, dispute_eligibility_expires_at as dispute_end,
      return_eligibility_expires_at as return_end
    from brovik_orders
    where p_transaction_type = 'order' and id = p_transaction_id
      and caller_uid() in (business_uid, client_uid)
    union all
    select receipt_confirmed_at, dispute_eligibility_expires_at, return_eligibility_expires_at
    from brovik_market_agreements
    where p_transaction_type = 'market' and id = p_transaction_id
      and caller_uid() in (seller_uid, buyer_uid)
  ) receipt,
  lateral (
    select exists (
      select from brovik_dispute_cases report
      where transaction_type = p_transaction_type and transaction_id = p_transaction_id
        and is_open(report)
    ) as has_case
  ) cases
  where has_case or received is not null
$$;
