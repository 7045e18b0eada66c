create policy "both sides read agreements" on brovik_market_agreements
  for select using ((select caller_uid()) in (seller_uid, buyer_uid));
create policy "sellers conclude them" on brovik_market_agreements
  for insert with check (seller_uid = (select caller_uid()));
create policy "sellers move them on" on brovik_market_agreements
  for update using (seller_uid = (select caller_uid()));

grant insert (id, request_id, delivery_fee, vat_enabled),
  update (fulfilment_status, packaging_evidence_id)
  on brovik_market_agreements to anon;

alter publication supabase_realtime add table brovik_market_agreements;

create function new_agreement(written brovik_market_agreements) returns brovik_market_agreements
language plpgsql stable security definer set search_path = public as $$
declare
  request brovik_job_requests := request_to(caller_uid(), written.request_id);
  terms jsonb := request.payload;
  blank brovik_market_agreements;
begin
  if written.id not like 'MAG-%' then
    raise exception 'The id of a sale begins with "MAG-".';
  end if;
  if request.id is null or not is_purchase(terms) then
    raise exception 'Nobody has asked you for this garment.';
  end if;
  perform require_reach(request.sender_uid);
  if exists (select from brovik_market_agreements where request_id = request.id) then
    raise exception 'This sale has been concluded already.' using errcode = 'unique_violation';
  end if;
  if coalesce(request.negotiation_status, '') not in (
    'fixed_price_requested', 'client_approved', 'client_countered'
  ) or is_declined_counter(terms) or request.workflow_stage in ('rejected', 'cancelled') then
    raise exception 'The buyer must approve the current terms first.' using errcode = 'PT409';
  end if;
  if not exists (
    select from brovik_market_listings where id = terms ->> 'marketListingId' and quantity > 0
  ) then
    raise exception 'This garment is sold out.' using errcode = 'PT409';
  end if;
  -- Nobody has agreed on the delivery of a garment with a fixed price yet.
  if request.negotiation_status = 'fixed_price_requested' then
    terms := terms || purchase_terms(request, jsonb_build_object(
      'marketDeliveryFee', written.delivery_fee, 'marketApplyVat', written.vat_enabled
    ));
  end if;
  blank.id := written.id;
  blank.request_id := request.id;
  blank.listing_id := terms ->> 'marketListingId';
  blank.seller_uid := request.receiver_uid;
  blank.buyer_uid := request.sender_uid;
  blank.proposal_version := greatest(request.proposal_version, 1);
  blank.listing_snapshot := terms -> 'marketListingSnapshot';
  blank.agreed_garment_amount := request.labour_amount;
  blank.delivery_method := terms ->> 'marketDeliveryMethod';
  blank.delivery_address := nullif(terms ->> 'marketDeliveryAddress', '');
  blank.delivery_fee := terms -> 'marketDeliveryFee';
  blank.vat_enabled := terms -> 'marketApplyVat';
  blank.vat_percent := terms -> 'marketVatPercent';
  blank.vat_amount := terms -> 'marketVatAmount';
  blank.vantic_percent := terms -> 'marketVanticPercent';
  blank.vantic_amount := terms -> 'marketVanticAmount';
  blank.dgc_percent := terms -> 'marketDgcPercent';
  blank.dgc_amount := terms -> 'marketDgcAmount';
  blank.total_amount := terms -> 'marketGrandTotal';
  blank.policy_snapshot := terms -> 'marketPolicySnapshot' || frozen_dispute_policy('market');
  blank.proposal_history := terms -> 'proposalHistory';
  blank.receipt_fallback_proof := '{}';
  blank.full_payment_required := true;
  blank.payment_status := 'unpaid';
  blank.fulfilment_status := 'awaiting_payment';
  blank.accepted_at := now();
  blank.created_at := now();
  blank.updated_at := now();
  return blank;
end
$$;

-- The seller adds the film of the packing, and sends the garment once it is paid.
create function changed_agreement(
  stored brovik_market_agreements, written brovik_market_agreements
) returns brovik_market_agreements
language plpgsql stable as $$
declare
  next_status text := written.fulfilment_status;
begin
  stored.packaging_evidence_id := coalesce(stored.packaging_evidence_id, written.packaging_evidence_id);
  if next_status is distinct from stored.fulfilment_status then
    if (stored.fulfilment_status, next_status) not in (('paid', 'packaged'), ('packaged', 'in_transit'))
    then
      raise exception 'This sale is % now and can’t become %.',
        replace(stored.fulfilment_status, '_', ' '), replace(next_status, '_', ' ')
        using errcode = 'PT409';
    end if;
    perform require_packing_film(
      stored.packaging_evidence_id, 'market', stored.id, stored.policy_snapshot
    );
    stored.fulfilment_status := next_status;
    if next_status = 'packaged' then
      stored.packaged_at := now();
    else
      stored.in_transit_at := now();
    end if;
  end if;
  stored.updated_at := now();
  return stored;
end
$$;

-- Before a request becomes a sale or an order. The last piece may be sold at this moment: then this sale hears of it,
-- and so does its order. Or another phone of the business declines the request, which counts first.
create function lock_bargain(asked_id text) returns void
language sql security definer set search_path = public as $$
  select from brovik_market_listings
  where id = (select payload ->> 'marketListingId' from brovik_job_requests where id = asked_id)
  for share;
  select from brovik_job_requests where id = asked_id for update
$$;

create function guard_agreement() returns trigger
language plpgsql as $$
begin
  if tg_op = 'UPDATE' then
    return changed_agreement(old, new);
  end if;
  perform lock_bargain(new.request_id);
  return new_agreement(new);
end
$$;

create trigger guard_agreement before insert or update on brovik_market_agreements
  for each row when (is_written_by_phone()) execute function guard_agreement();

-- The order that belongs to a sale says how far it is, for the lists of both sides.
create function update_order_of_sale() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  now_ms bigint := extract(epoch from now()) * 1000;
  is_sellers_step boolean := new.fulfilment_status in ('packaged', 'in_transit');
begin
  update brovik_orders
  set status =
      case when new.fulfilment_status in ('delivered', 'cancelled') then new.fulfilment_status else status end,
    delivered_at_ms = case new.fulfilment_status when 'delivered' then now_ms end,
    timeline = merge_entries(timeline, jsonb_build_array(jsonb_build_object(
      'id', 'TL-' || new.id || '-' || new.fulfilment_status,
      'type', case when is_sellers_step then 'market_' || new.fulfilment_status
        else 'market_cofra_authority_sync' end,
      'title', case when is_sellers_step
        then 'Market fulfilment changed to ' || replace(new.fulfilment_status, '_', ' ')
        else 'Market state synchronized from authoritative Cofra agreement' end,
      'agreementId', new.id,
      'fulfilmentStatus', new.fulfilment_status,
      'createdAt', now_ms
    ))),
    payload = payload || jsonb_build_object('fulfilmentStatus', new.fulfilment_status),
    updated_at_ms = now_ms
  where job_request_id = new.request_id and payload ->> 'marketAgreementId' = new.id;
  return null;
end
$$;

create trigger update_order_of_sale after update on brovik_market_agreements
  for each row when (old.fulfilment_status is distinct from new.fulfilment_status)
  execute function update_order_of_sale();

-- Who waits for an answer or hasn't paid yet hears that the last piece is gone, or that there is one again.
create function tell_of_stock() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  is_gone boolean := new.quantity <= 0;
  bargain record;
begin
  for bargain in
    with sales as (
      update brovik_market_agreements
      set fulfilment_status = case when is_gone then 'sold_out' else 'awaiting_payment' end,
        updated_at = now()
      where listing_id = new.id and payment_status = 'unpaid'
      returning buyer_uid, id
    ), requests as (
      update brovik_job_requests
      set payload = payload || jsonb_build_object('marketSoldOut', is_gone), updated_at = now()
      where payload ->> 'marketListingId' = new.id and is_purchase(payload)
        and workflow_stage in ('pending_review', 'negotiating')
      returning sender_uid, id
    )
    select distinct on (buyer) * from (
      select buyer_uid as buyer, id as sale, null as request from sales
      union all select sender_uid, null, id from requests
    ) bargains order by buyer, sale, request
  loop
    perform tell(
      'brovik_market_fulfilment/' || case when is_gone then 'sold_out' else 'available' end,
      jsonb_build_object(
        'clientUid', bargain.buyer,
        'agreementId', bargain.sale,
        'requestId', bargain.request,
        'garment', new.title,
        'businessName', business_name_of(new.seller_uid)
      )
    );
  end loop;
  return null;
end
$$;

create trigger tell_of_stock after update on brovik_market_listings
  for each row when ((old.quantity > 0) <> (new.quantity > 0))
  execute function tell_of_stock();

-- Nobody has paid, and the seller has deleted the order. To the buyer, the request was declined.
create function cancel_sale(job brovik_orders) returns void
language plpgsql security definer set search_path = public as $$
declare
  sale brovik_market_agreements;
begin
  -- The buyer's phone wouldn't hear of the deletion alone.
  update brovik_market_agreements set updated_at = now()
  where id = job.payload ->> 'marketAgreementId' and seller_uid = job.business_uid
    and payment_status in ('unpaid', 'cancelled');
  delete from brovik_market_agreements
  where id = job.payload ->> 'marketAgreementId' and seller_uid = job.business_uid
    and payment_status in ('unpaid', 'cancelled')
  returning * into sale;
  if sale.id is null then
    return;
  end if;
  perform decline_request(job.job_request_id);
  -- The news leads to the request, as the sale is gone.
  perform tell('brovik_market_fulfilment/cancelled', facts_of(sale) || jsonb_build_object(
    'status', 'cancelled', 'requestId', sale.request_id
  ));
end
$$;
