-- What the office gives back to a client: a part of a payment, or all of it. The money comes from what is
-- still held, then from what the business has got of it, as far as that is in its wallet, then from the
-- platform's share of this payment.

-- In kobo.
create function refundable(due cofra_receivables) returns bigint
language sql stable as $$
  select coalesce((
    select kobo(amount - due.refunded_amount) from brovik_cofra_payments
    -- Looks that Orvanta itself once sold had no business, and stay sold.
    where receivable_id = due.id::text and due.tailor_uid <> ''
  ), 0)
$$;

-- What the platform still has of a payment.
create function platform_share(paid_id uuid) returns bigint
language sql stable as $$
  select coalesce(sum(amount), 0)::bigint
  from cofra_movements movement join cofra_entries on movement_id = movement.id
  where account = 'platform' and (
    kind = 'pay' and subject = paid_id::text
    or kind = 'refund' and subject = any (array(
      select paid_id || '-' || refund from cofra_receivables, generate_series(1, refund_count) refund
      where id = paid_id
    ))
  )
$$;

-- Refuses with words before any money moves. Returns how much of it comes from the business, whose wallet
-- stays locked.
create function require_refund(due cofra_receivables, amount bigint, held bigint, entitlement bigint)
returns bigint
language plpgsql as $$
declare
  available bigint;
  possible bigint;
begin
  if amount is null or amount <= 0 or amount > refundable(due) then
    raise exception 'Up to % of this payment can go back.', in_words(refundable(due))
      using errcode = 'PT409';
  end if;
  if not has_account(due.client_uid) then
    raise exception 'The client has deleted their account. Nobody is left to pay.' using errcode = 'PT409';
  end if;
  select balance into available from cofra_wallets where user_id = due.tailor_uid::uuid for update;
  available := case when has_account(due.tailor_uid) then coalesce(available, 0) else 0 end;
  available := least(available, entitlement - held);
  possible := held + available + platform_share(due.id);
  if amount > possible then
    raise exception 'The business has got this money and no longer has all of it. Up to % can go back now.',
      in_words(possible)
      using errcode = 'PT409';
  end if;
  return least(greatest(amount - held, 0), available);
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
  -- Receipts and payments lock the same rows, in the same order.
  perform from brovik_market_agreements where id = due.market_agreement_id for update;
  perform lock_order(due.order_id);
  release := lock_release(paid_id);
  select * into due from cofra_receivables where id = paid_id;
  if refund_no <= due.refund_count then
    return null;
  end if;
  held := balance_of('held:' || paid_id);
  from_business := require_refund(due, amount, held, kobo(release.total_tailor_amount));
  from_held := least(amount, held);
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
  is_over := due.financial_status <> 'returned' and (
    refundable(due) = amount
    or release.total_tailor_amount > 0
      and kobo(release.total_tailor_amount) = from_held + from_business
  );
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
  -- Before anything was transferred, the early share stays the same part of the whole.
  early_share numeric := case release.wallet_transfer_state
    when 'held' then round(
      release.initial_access_amount * entitlement / nullif(release.total_tailor_amount, 0), 2
    )
    else least(release.initial_access_amount, entitlement)
  end;
begin
  update cofra_brovik_releases
  set total_tailor_amount = entitlement,
    initial_access_amount = coalesce(early_share, 0),
    approved_wallet_amount = approved_wallet_amount - from_business,
    wallet_transfer_state = case when is_over then 'returned' else wallet_transfer_state end,
    updated_at = now()
  where id = release.id;
  if coalesce(early_share, 0) = 0 then
    perform end_early_share(release.id, 'rejected', 'Money went back to the client');
  else
    update cofra_payout_requests
    set amount = early_share,
      updated_at = now(),
      metadata = metadata || jsonb_build_object('netAmount', early_share)
    where id = (open_early_share(release.id)).id and amount > early_share;
  end if;
  if release.wallet_transfer_state = 'held' and early_share > 0 and not is_over then
    perform tell('cofra_early_share/lowered', jsonb_build_object(
      'readerUid', release.tailor_uid,
      'releaseId', release.id,
      'piNo', coalesce(release.pi_reference, release.cofra_reference),
      'amount', in_words(kobo(early_share))
    ));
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
