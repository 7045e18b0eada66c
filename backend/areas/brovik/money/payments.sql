-- What a payment in Cofra changes in the tailoring tables. The wallet calls this in the payment's own
-- transaction, with the new row of "brovik_cofra_payments". An error refuses the payment.
create function take_payment(payment jsonb) returns void
language plpgsql as $$
declare
  invoice brovik_invoices;
begin
  select * into invoice from brovik_invoices where id = payment ->> 'pi_id' for update;
  if invoice.id is null then
    raise exception 'This invoice does not exist any more.' using errcode = 'PT404';
  end if;
  perform sell_garment(invoice.id);
  perform add_payment(invoice, payment);
end
$$;

-- A garment of the market is sold by its payment. Two buyers can't have the last piece.
create function sell_garment(invoice_id text) returns void
language plpgsql as $$
declare
  sold text;
begin
  update brovik_market_agreements
  set payment_status = 'paid', fulfilment_status = 'paid', updated_at = now()
  where pi_id = invoice_id and payment_status = 'unpaid'
  returning listing_id into sold;
  if sold is null then
    return;
  end if;
  update brovik_market_listings set quantity = quantity - 1, updated_at = now()
  where id = sold and quantity > 0;
  if not found then
    raise exception 'This garment has been sold to somebody else.' using errcode = 'PT409';
  end if;
end
$$;

-- The order lists its payments, so that the business's phone doesn't count one again. A client who has
-- deleted it from their list gets it back.
create function add_payment(invoice brovik_invoices, payment jsonb) returns void
language plpgsql as $$
declare
  job brovik_orders;
  entry jsonb := jsonb_build_object(
    'id', payment -> 'id',
    'paymentId', payment -> 'id',
    'intentId', '',
    'amount', payment -> 'amount',
    'piId', invoice.id,
    'piNo', invoice.serial_no,
    'receivableId', payment -> 'receivable_id',
    'createdAt', floor(extract(epoch from now()) * 1000),
    'source', 'cofra'
  );
begin
  select * into job from brovik_orders where id = invoice.order_id for update;
  if job.id is null or job.payload -> 'cofraPayments' @> jsonb_build_array(pick(entry, '{id}')) then
    return;
  end if;
  -- The whole balance, by the invoice's price, whatever the business's phone has counted.
  update brovik_orders
  set total_amount = invoice.total,
    paid_amount = invoice.total,
    deposit_paid = invoice.total,
    balance = 0,
    balance_amount = 0,
    payment_status = 'paid',
    financial_status = 'paid_funds_governed',
    pi_status = 'paid',
    timeline = merge_entries(timeline, jsonb_build_array(entry || jsonb_build_object(
      'id', 'TL-' || (payment ->> 'id'),
      'type', 'cofra_full_payment',
      'title', 'Cofra full payment received'
    ))),
    hidden_from_client = false,
    updated_at_ms = floor(extract(epoch from now()) * 1000),
    payload = payload || jsonb_build_object(
      'cofraPayments', merge_entries(payload -> 'cofraPayments', jsonb_build_array(entry))
    )
  where id = job.id;
end
$$;
