-- Requests to buy a garment of the market. Their terms beside the price are in the payload.

-- Price, pricing mode and the copy of the garment come from the listing, not from the buyer, who names the
-- price that the phone has shown.
create function new_purchase(request brovik_job_requests) returns brovik_job_requests
language plpgsql security definer set search_path = public as $$
declare
  listing brovik_market_listings;
  price numeric;
  is_fixed boolean;
begin
  select * into listing from brovik_market_listings
  where id = request.payload ->> 'marketListingId'
    and seller_uid = request.receiver_uid and status = 'active' and quantity > 0
  -- The last piece may be sold at this moment. Then this buyer hears of it, too.
  for share;
  price := as_number(listing.metadata ->> 'askingPrice');
  if price > 0 is not true then
    raise exception 'This garment is not on offer any more.' using errcode = 'PT409';
  end if;
  if price <> as_number(request.payload ->> 'marketAskingPrice') then
    raise exception 'The price has changed. It is % now.', in_words(kobo(price))
      using errcode = 'PT409';
  end if;
  is_fixed := lower(listing.pricing_mode) = 'fixed';
  request.negotiation_status := case when is_fixed then 'fixed_price_requested' end;
  request.labour_amount := round(price, 2);
  request.fabric_source := 'client';
  request.payload := (
    select coalesce(jsonb_object_agg(key, value), '{}')
    from jsonb_each(request.payload) where key !~* '^market|^request_?(kind|type)$'
  ) || jsonb_build_object(
    'requestKind', 'market_purchase',
    'requestType', 'market_purchase',
    'context', 'market',
    'marketListingId', listing.id,
    'marketListingSnapshot', listing_snapshot(listing),
    'marketPricingMode', case when is_fixed then 'fixed' else 'bargainable' end,
    'marketAskingPrice', price
  ) || delivery_of(request.payload);
  request.payload := request.payload || purchase_terms(request, '{}');
  request.delivery_method := request.payload ->> 'marketDeliveryMethod';
  return request;
end
$$;

create function delivery_of(payload jsonb) returns jsonb
language sql immutable as $$
  select case when payload ->> 'marketDeliveryMethod' = 'delivery'
    then jsonb_build_object(
      'marketDeliveryMethod', 'delivery',
      'marketDeliveryAddress', trim(coalesce(payload ->> 'marketDeliveryAddress', ''))
    )
    else '{"marketDeliveryMethod": "pickup", "marketDeliveryAddress": ""}'
  end
$$;

-- The charges for the request's price. The seller chooses the delivery fee and the tax.
create function purchase_terms(request brovik_job_requests, choice jsonb) returns jsonb
language sql stable as $$
  select jsonb_build_object(
    'marketGarmentAmount', charges -> 'garmentAmount',
    'marketDeliveryFee', charges -> 'deliveryFee',
    'marketApplyVat', charges -> 'vatEnabled',
    'marketVatPercent', charges -> 'vatPercent',
    'marketVatAmount', charges -> 'vatAmount',
    'marketVanticPercent', charges -> 'vanticPercent',
    'marketVanticAmount', charges -> 'vanticAmount',
    'marketDgcPercent', charges -> 'dgcPercent',
    'marketDgcAmount', charges -> 'dgcAmount',
    'marketGrandTotal', charges -> 'grandTotal',
    'marketPolicySnapshot', charges -> 'policySnapshot',
    'marketFullPaymentRequired', true
  )
  from market_charges(
    request.labour_amount,
    case request.payload ->> 'marketDeliveryMethod'
      when 'delivery' then round(greatest(coalesce(as_number(choice ->> 'marketDeliveryFee'), 0), 0), 2)
      else 0
    end,
    coalesce(choice ->> 'marketApplyVat', 'true') <> 'false'
  ) charges
$$;

-- Below a price of the seller's own, the server declines for them. It does so by taking the offer as the buyer's
-- round: if another could follow at once, a few tries would find out that price.
create function is_too_low(request brovik_job_requests) returns boolean
language sql stable as $$
  select coalesce(request.labour_amount < lowest_offer_for(request.payload ->> 'marketListingId'), false)
$$;

create function is_declined_counter(payload jsonb) returns boolean
language sql immutable as $$ select coalesce(payload ->> 'marketCounterDeclined', '') = 'true' $$;

create function purchase_entry(payload jsonb) returns jsonb
language sql immutable as $$
  select jsonb_build_object(
    'context', 'market',
    'requestKind', 'market_purchase',
    'marketListingId', payload -> 'marketListingId',
    'isDeclined', payload -> 'marketCounterDeclined',
    'garmentAmount', payload -> 'marketGarmentAmount',
    'deliveryMethod', payload -> 'marketDeliveryMethod',
    'deliveryAddress', payload -> 'marketDeliveryAddress',
    'deliveryFee', payload -> 'marketDeliveryFee',
    'vatEnabled', payload -> 'marketApplyVat',
    'vatPercent', payload -> 'marketVatPercent',
    'vatAmount', payload -> 'marketVatAmount',
    'vanticPercent', payload -> 'marketVanticPercent',
    'vanticAmount', payload -> 'marketVanticAmount',
    'dgcPercent', payload -> 'marketDgcPercent',
    'dgcAmount', payload -> 'marketDgcAmount',
    'grandTotal', payload -> 'marketGrandTotal',
    'policySnapshot', payload -> 'marketPolicySnapshot',
    'fullPaymentRequired', true
  )
$$;
