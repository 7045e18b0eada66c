-- What the office gives back to a client: a part of a payment, or all of it. The money comes from what is
-- still held, then from what the business has got of it, then from the platform's share.

-- In kobo.
create function refundable(due cofra_receivables) returns bigint
language sql stable as $$
  select coalesce((
    select kobo(amount - due.refunded_amount) from brovik_cofra_payments
    where receivable_id = due.id::text and not is_from_orvanta(due)
  ), 0)
$$;

-- Refuses with words before any money moves. The business's wallet stays locked.
create function require_refund(due cofra_receivables, amount bigint, from_business bigint) returns void
language plpgsql as $$
declare
  available bigint;
begin
  if amount is null or amount <= 0 or amount > refundable(due) then
    raise exception 'Up to % of this payment can go back.', in_words(refundable(due))
      using errcode = 'PT409';
  end if;
  if not has_account(due.client_uid) then
    raise exception 'The client has deleted their account. Nobody is left to pay.' using errcode = 'PT409';
  end if;
  if from_business > 0 and not has_account(due.tailor_uid) then
    raise exception 'The business has got this money and deleted its account. Nobody is left to pay it back.'
      using errcode = 'PT409';
  end if;
  select balance into available from cofra_wallets where user_id = due.tailor_uid::uuid for update;
  if coalesce(available, 0) < from_business then
    raise exception 'The business has only % in its wallet, and % would have to come from there.',
      in_words(coalesce(available, 0)), in_words(from_business)
      using errcode = 'PT409';
  end if;
end
$$;

-- The amount is in kobo. A payment's refunds are counted from 1, so that the same one moves money once.
-- Returns the movement, or null if there was one with this number already.
create function refund_payment(paid_id uuid, refund_no int, amount bigint) returns bigint
language plpgsql as $$
declare
  due cofra_receivables;
  release cofra_brovik_releases;
  held bigint;
  from_held bigint;
  from_business bigint;
  is_over boolean;
  movement bigint;
begin
  select * into due from cofra_receivables where id = paid_id;
  perform keep_accounts(array[due.client_uid, due.tailor_uid]);
  -- As a receipt does, and then as a payment.
  perform from brovik_market_agreements where id = due.market_agreement_id for update;
  perform lock_order(due.order_id);
  release := lock_release(paid_id);
  select * into due from cofra_receivables where id = paid_id;
  if refund_no <= due.refund_count then
    return null;
  end if;
  held := balance_of('held:' || paid_id);
  from_held := least(amount, held);
  from_business := least(amount - from_held, kobo(release.total_tailor_amount) - held);
  perform require_refund(due, amount, from_business);
  perform move_money('refund', paid_id || '-' || refund_no, (
    select jsonb_object_agg(account, change)
    from (values
      ('held:' || paid_id, -from_held),
      ('wallet:' || due.tailor_uid, -from_business),
      ('platform', from_held + from_business - amount),
      ('wallet:' || due.client_uid, amount)
    ) part (account, change)
    where change <> 0
  ));
  select id into movement from cofra_movements
  where kind = 'refund' and subject = paid_id || '-' || refund_no;
  is_over := due.financial_status <> 'returned'
    and kobo(release.total_tailor_amount) = from_held + from_business
    and (release.total_tailor_amount > 0 or refundable(due) = amount);
  perform lower_release(release, naira(from_held + from_business), naira(from_business), is_over);
  update cofra_receivables
  set refunded_amount = refunded_amount + naira(amount),
    refund_count = refund_no,
    financial_status = case when is_over then 'returned' else financial_status end,
    updated_at = now()
  where id = paid_id
  returning * into due;
  perform issue_refund_receipt(due, naira(amount));
  perform take_refund(due, naira(amount), movement, is_over);
  return movement;
end
$$;

create function lower_release(
  release cofra_brovik_releases, returned numeric, from_business numeric, is_over boolean
) returns void
language plpgsql as $$
declare
  entitlement numeric := release.total_tailor_amount - returned;
begin
  update cofra_brovik_releases
  set total_tailor_amount = entitlement,
    initial_access_amount = least(initial_access_amount, entitlement),
    approved_wallet_amount = approved_wallet_amount - from_business,
    wallet_transfer_state = case when is_over then 'returned' else wallet_transfer_state end,
    updated_at = now()
  where id = release.id;
  if (open_early_share(release.id)).amount > entitlement then
    perform end_early_share(release.id, 'rejected', 'Money went back to the client');
  end if;
end
$$;

create function issue_refund_receipt(due cofra_receivables, returned numeric) returns void
language sql as $$
  insert into cofra_payment_receipts (uid, reference, amount, currency, status, metadata)
  select uid, reference || '-R' || due.refund_count, -returned, currency, 'refunded',
    metadata || jsonb_build_object('receiptNo', (metadata ->> 'receiptNo') || '-R' || due.refund_count)
  from cofra_payment_receipts where reference = due.cofra_reference
$$;
