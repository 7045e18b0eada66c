create policy "people see their own wallet" on cofra_wallets
  for select using (user_id = (select session_user_id()));

-- So that the app loads the wallet again.
alter publication supabase_realtime add table cofra_wallets;

create function kobo(naira numeric) returns bigint
language sql immutable as $$ select round(naira * 100)::bigint $$;

create function naira(kobo bigint) returns numeric
language sql immutable as $$ select round(kobo / 100.0, 2) $$;

create function in_words(kobo bigint) returns text
language sql immutable as $$
  select '₦' || regexp_replace(to_char(kobo / 100.0, 'FM999,999,999,999,990.00'), '\.00$', '')
$$;

-- Of what somebody typed, to stand before another one.
create function as_sentence(words text) returns text
language sql immutable as $$ select regexp_replace(trim(words), '([^.!?])$', '\1.') $$;

create function balance_of(account_name text) returns bigint
language sql stable as $$
  select coalesce(sum(amount), 0)::bigint from cofra_entries where account = account_name
$$;

-- Moves kobo between accounts: out of those with negative amounts, into the others. Only the first
-- movement of a kind for a subject counts. Returns whether this was it.
create function move_money(kind text, subject text, changes jsonb) returns boolean
language plpgsql as $$
declare
  movement bigint;
begin
  insert into cofra_movements (kind, subject) values (move_money.kind, move_money.subject)
  on conflict do nothing
  returning id into movement;
  if movement is null then
    return false;
  end if;
  insert into cofra_entries (movement_id, account, amount)
  select movement, key, value::bigint from jsonb_each_text(changes) where value::bigint <> 0;
  if (select sum(amount) from cofra_entries where movement_id = movement) <> 0 then
    raise exception 'Money would appear or vanish.';
  end if;
  if exists (
    select from jsonb_object_keys(changes) account
    where account like 'held:%' and balance_of(account) < 0
  ) then
    raise exception 'This money is not held any more.';
  end if;

  insert into cofra_wallets (user_id)
  select distinct split_part(account, ':', 2)::uuid from jsonb_object_keys(changes) account
  where account ~ '^(wallet|reserve):'
  on conflict do nothing;
  update cofra_wallets
  set balance = balance + coalesce((changes ->> ('wallet:' || user_id))::bigint, 0),
    reserved = reserved + coalesce((changes ->> ('reserve:' || user_id))::bigint, 0)
  where user_id in (
    select split_part(account, ':', 2)::uuid from jsonb_object_keys(changes) account
    where account ~ '^(wallet|reserve):'
  );
  return true;
end
$$;

-- What a business has got for work about which a case is open. The office may give it back.
create function disputed_money(owner_id uuid) returns bigint
language sql stable as $$
  select coalesce(sum(greatest(kobo(total_tailor_amount) - balance_of('held:' || due.id), 0)), 0)::bigint
  from cofra_receivables due join cofra_brovik_releases on receivable_id = due.id
  cross join (
    select array(
      select transaction_id from brovik_dispute_cases report
      where tb_uid = owner_id::text and is_open(report)
    ) as disputed
  ) cases
  where due.tailor_uid = owner_id::text and due.status = 'paid_funds_governed'
    and (order_id = any (disputed) or market_agreement_id = any (disputed))
$$;

-- Refuses with words for people. The wallet stays locked until the transaction ends.
create function require_money(owner_id uuid, amount bigint) returns void
language plpgsql as $$
declare
  available bigint;
  disputed bigint;
begin
  select balance into available from cofra_wallets where user_id = owner_id for update;
  -- Only now, as a receipt may just have brought some of it.
  disputed := disputed_money(owner_id);
  if coalesce(available, 0) < amount + disputed then
    raise exception 'There is not enough money in your wallet. You have %.%',
      in_words(coalesce(available, 0)),
      case when disputed > 0
        then format(' %s of it has to stay until an open case has ended.', in_words(disputed)) else ''
      end
      using errcode = 'PT409';
  end if;
end
$$;

-- Why somebody can't delete their account yet, or null. Money in a wallet without its person would be lost,
-- also if it comes there later.
create function money_left(owner_id uuid) returns text
language sql stable as $$
  select coalesce(
    (
      select format(
        'Cofra still holds %s for your orders. Wait until they are received, or the money has gone back.',
        in_words(sum(held)::bigint)
      )
      from cofra_receivables cross join balance_of('held:' || id) held
      where status = 'paid_funds_governed' and owner_id::text in (client_uid, tailor_uid)
      having sum(held) > 0
    ),
    -- Also where the business has got all of it early: if the client never gets the garment, it has to go back.
    (
      select format(
        '%s has paid you and not confirmed the receipt yet. Wait until that is done, or the money has gone back.',
        coalesce(nullif(client_name, ''), 'A client')
      )
      from cofra_receivables
      where status = 'paid_funds_governed' and tailor_uid = owner_id::text
        and financial_status not in ('released', 'returned') and has_account(client_uid)
      limit 1
    ),
    (
      select 'There is an open case about one of your orders. Wait until the office has ended it.'
      from brovik_dispute_cases report
      where is_open(report) and owner_id::text in (customer_uid, tb_uid)
      limit 1
    ),
    (
      select format(
        'There is still %s in your Cofra wallet. Withdraw it first, and wait until it has arrived.',
        in_words(balance + reserved)
      )
      from cofra_wallets, cofra_settings
      where user_id = owner_id and balance + reserved > withdrawal_fee
    )
  )
$$;

-- Whoever deletes their account at this moment waits for what moves now, and then hears of it. Call it before
-- other locks, as the deletion goes on to the orders.
create function keep_accounts(people text[]) returns void
language sql as $$
  select from ov_users where id in (select as_uuid(person) from unnest(people) person)
  order by id for key share
$$;

create function guard_account_deletion() returns trigger
language plpgsql as $$
begin
  if is_written_by_phone() and money_left_of_caller() is not null then
    raise exception '%', money_left_of_caller();
  end if;
  return old;
end
$$;

create trigger guard_account_deletion before delete on ov_users
  for each row execute function guard_account_deletion();

create function money_left_of_caller() returns text
language sql stable security definer set search_path = public as $$
  select money_left(session_user_id())
$$;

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
          -- Those that the client has got, and may have open.
          or status = 'cancelled'
            and exists (select from brovik_invoices where id = invoice_id and delivery_status = 'sent')
        )
        order by state <> 'open', created_at desc
        limit 100
      ) newest
    )
  )
$$;
