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

-- Ends what somebody has typed with a full stop, so that another sentence can follow.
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
  -- Read once the wallet is locked, as a receipt may just have brought some of it.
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
