-- What a buyer pays for a garment of the market, by today's policy. Amounts are in naira.
create function market_charges(garment numeric, delivery_fee numeric, apply_vat boolean)
returns jsonb
language sql stable security definer set search_path = public as $$
  with percents as (
    select
      case when apply_vat then coalesce(as_number("vatPercent"), 0) else 0 end as vat,
      case when market -> 'vanticEnabled' = 'false' then 0
        else coalesce(as_number(market ->> 'vanticPercent'), 0) end as vantic,
      case when delivery_fee = 0 or market -> 'dgcEnabled' = 'false' then 0
        else coalesce(as_number(market ->> 'dgcPercent'), 0) end as dgc,
      market,
      policy_version
    from (
      select market_policy as market, policy_version from brovik_policies where id = 'default'
    ) policy
    left join orvanta_global_settings on orvanta_global_settings.id = 'finance'
  ), amounts as (
    select *,
      round(garment * vat / 100, 2) as vat_amount,
      round(garment * vantic / 100, 2) as vantic_amount,
      round(delivery_fee * dgc / 100, 2) as dgc_amount
    from percents
  )
  select jsonb_build_object(
    'garmentAmount', garment,
    'deliveryFee', delivery_fee,
    'vatEnabled', apply_vat,
    'vatPercent', vat,
    'vatAmount', vat_amount,
    'vanticPercent', vantic,
    'vanticAmount', vantic_amount,
    'dgcPercent', dgc,
    'dgcAmount', dgc_amount,
    'grandTotal', garment + vat_amount + vantic_amount + delivery_fee + dgc_amount,
    'fullPaymentRequired', true,
    'policySnapshot', jsonb_build_object(
      'source', 'brovik_policies/default', 'policyVersion', policy_version,
      'marketPolicy', market, 'vatPercent', vat
    )
  )
  from amounts
$$;
