-- What a refund changes in the tailoring tables. The wallet calls this in the refund's own transaction. With
-- "is_over", nothing of the payment stays with the business. The order keeps what was paid, or phones would
-- count the payment again.
create function take_refund(
  due cofra_receivables, amount numeric, movement bigint, is_over boolean
) returns void
language plpgsql as $$
declare
  now_ms bigint := floor(extract(epoch from now()) * 1000);
begin
  update brovik_orders
  set refunded_amount = due.refunded_amount,
    payment_status = case when is_over then 'refunded' else payment_status end,
    pi_status = case when is_over then 'refunded' else pi_status end,
    financial_status = case when is_over then 'returned' else financial_status end,
    timeline = merge_entries(timeline, jsonb_build_array(jsonb_build_object(
      'id', 'TL-REFUND-' || due.id || '-' || due.refund_count,
      'type', 'cofra_refund',
      'title', format('%s went back to the client', in_words(kobo(amount))),
      'amount', amount,
      'createdAt', now_ms
    ))),
    updated_at_ms = now_ms
  where id = due.order_id;
  perform lower_official_invoice(due, amount, is_over);
  if is_over then
    perform end_sale(due.market_agreement_id);
    update brovik_returns set financial_action_id = movement
    where id = (
      select id from brovik_returns
      where order_id = due.order_id or market_agreement_id = due.market_agreement_id
      order by created_at desc limit 1
    );
  end if;
  -- The business's phone follows its payments.
  update brovik_cofra_payments
  set payment = payment || jsonb_build_object('refundedAmount', due.refunded_amount)
  where receivable_id = due.id::text;
end
$$;

-- The gross amount keeps what was paid for.
create function lower_official_invoice(due cofra_receivables, amount numeric, is_over boolean) returns void
language sql as $$
  update brovik_official_invoices
  set gross_amount = due.total,
    total = total - amount,
    paid_amount = paid_amount - amount,
    status = case when is_over then 'refunded' else status end,
    payment_status = case when is_over then 'refunded' else payment_status end,
    financial_status = case when is_over then 'returned' else financial_status end,
    updated_at = now()
  where id = 'OI-' || due.id
$$;

-- A garment that hasn't left the seller can be sold again.
create function end_sale(sale_id text) returns void
language plpgsql as $$
declare
  sale brovik_market_agreements;
begin
  update brovik_market_agreements
  set payment_status = 'refunded',
    fulfilment_status =
      case when fulfilment_status in ('paid', 'packaged') then 'cancelled' else fulfilment_status end,
    updated_at = now()
  where id = sale_id
  returning * into sale;
  if sale.fulfilment_status = 'cancelled' then
    update brovik_market_listings set quantity = quantity + 1, updated_at = now()
    where id = sale.listing_id;
  end if;
end
$$;
