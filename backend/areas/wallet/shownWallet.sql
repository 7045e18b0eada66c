-- What has come into somebody's wallet and gone out of it, newest first, from before an entry.
create function wallet_history(owner_id uuid, before bigint, count int) returns table (
  id bigint, kind text, request text, amount bigint, "at" timestamptz, "with" text, status text,
  note text, title text, invoice text, "order" text
)
language sql stable as $$
  select movement.id, kind, case when kind = 'withdraw' then subject end, entry.amount,
    movement.created_at,
    case
      when payout.id is not null then bank_account_id
      when client_uid = owner_id::text then tailor_name
      else client_name
    end,
    case when kind = 'withdraw' then payout.status end,
    case
      when kind = 'reject' or kind = 'withdraw' and payout.status = 'held'
      then as_sentence(payout.metadata ->> 'reviewNote')
    end,
    receivable.title,
    case when client_uid = owner_id::text then cofra_reference end,
    case when tailor_uid = owner_id::text then order_id end
  from cofra_entries entry
  join cofra_movements movement on movement.id = movement_id
  left join cofra_receivables receivable
    -- Whatever a payment leads to has its id. Refunds have their number, too.
    on receivable.id = as_uuid(left(subject, 36))
  left join cofra_payout_requests payout
    on kind in ('withdraw', 'reject') and payout.id = as_uuid(subject)
  where account = 'wallet:' || owner_id and (before is null or movement_id < before)
  order by movement_id desc
  limit count
$$;

-- What became of an invoice, as its client reads it.
create function state_for_client(due cofra_receivables) returns text
language sql stable as $$
  select case
    when due.status = 'paid_funds_governed' then 'paid'
    when exists (
      select from brovik_market_agreements
      where id = due.market_agreement_id and fulfilment_status = 'sold_out'
    ) then 'sold'
    when due.status = 'cancelled' then 'cancelled'
    when due.balance = 0 then 'paid'
    else 'open'
  end
$$;

-- All that the app's wallet shows, but for the history.
create function wallet_of(owner_id uuid) returns jsonb
language sql stable as $$
  select jsonb_build_object(
    'balance', coalesce((select balance from cofra_wallets where user_id = owner_id), 0),
    'fee', (select withdrawal_fee from cofra_settings),
    'hasPin', exists (select from cofra_pins where user_id = owner_id),
    'withdrawalsWait', why_withdrawals_wait(owner_id),
    'disputed', disputed_money(owner_id),
    'accounts', (
      select coalesce(jsonb_agg(jsonb_build_object(
        'id', id,
        'bank', bank,
        'number', number,
        'holder', holder,
        'isUsable', is_usable(account),
        'isRefused', is_refused
      ) order by checked_at desc), '[]')
      from cofra_bank_accounts account where user_id = owner_id
    ),
    'invoices', (
      select coalesce(jsonb_agg(invoice), '[]') from (
        select jsonb_build_object(
          'reference', cofra_reference,
          'business', tailor_name,
          'title', title,
          'number', proforma_no,
          'isPurchase', market_agreement_id is not null,
          -- Older phones don't read an invoice without it.
          'isOwnWish', false,
          'state', state,
          'labour', kobo(labour_amount),
          'fabric', kobo(fabric_cost),
          'vat', kobo(vat_amount),
          'vantic', kobo(vantic_amount),
          'fgc', kobo(fgc_amount),
          'delivery', kobo(delivery_fee),
          'dgc', kobo(dgc_amount),
          'total', kobo(total),
          'deposit', kobo(paid_amount),
          'refunded', kobo(refunded_amount),
          'early', kobo(early_share_of(receivable)),
          'isHeld', financial_status = 'paid_funds_governed',
          'balance', kobo(balance)
        ) as invoice
        from cofra_receivables receivable cross join state_for_client(receivable) state
        where client_uid = owner_id::text and (
          status in ('sent_awaiting_payment', 'paid_funds_governed')
          -- A cancelled bill shows to whoever got it, as they may have it open.
          or status = 'cancelled'
            and exists (select from brovik_invoices where id = invoice_id and delivery_status = 'sent')
        )
        order by state <> 'open', created_at desc
        limit 100
      ) newest
    )
  )
$$;
