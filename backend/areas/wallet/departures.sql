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
