create policy "finance staff see withdrawals" on cofra_payout_requests
  for select using ((select has_staff_role('super_admin', 'finance_admin')));

alter publication supabase_realtime add table cofra_payout_requests;

-- Whose wallet it is, and whose account at the bank: staff compare them.
create function name_both_sides() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  new.metadata := new.metadata || jsonb_build_object(
    'ownerName', (select name from cofra_owners where user_id = new.uid),
    'accountName', (
      select holder from cofra_bank_accounts
      where user_id = new.uid and bank || ' ' || number = new.bank_account_id
    )
  );
  return new;
end
$$;

create trigger name_both_sides before insert on cofra_payout_requests
  for each row execute function name_both_sides();

-- Reserves the money until the staff have settled or rejected the withdrawal. The amount is in kobo and
-- includes the fee.
create function request_withdrawal(
  request_id uuid, owner_id uuid, amount bigint, bank_account text
) returns void
language plpgsql as $$
declare
  fee bigint := (select withdrawal_fee from cofra_settings);
begin
  if amount <= fee then
    raise exception 'A withdrawal costs %. Choose more than that.', in_words(fee);
  end if;
  perform require_money(owner_id, amount);
  perform move_money('withdraw', request_id::text, jsonb_build_object(
    'wallet:' || owner_id, -amount, 'reserve:' || owner_id, amount
  ));
  insert into cofra_payout_requests (id, uid, amount, bank_account_id, reason, metadata)
  values (
    request_id, owner_id, naira(amount), bank_account, 'wallet_withdrawal',
    jsonb_build_object('fee', naira(fee), 'netAmount', naira(amount - fee))
  );
end
$$;

-- The phone chooses the id, so that it can ask again when it has missed the answer.
create function cofra_request_withdrawal(p_id uuid, p_account uuid, p_amount bigint) returns jsonb
language plpgsql security definer set search_path = public as $$
declare
  me uuid := require_own_id(session_user_id());
  account cofra_bank_accounts;
  known cofra_payout_requests;
begin
  perform from cofra_wallets where user_id = me for update;
  select * into known from cofra_payout_requests where id = p_id and uid = me;
  if known.id is null then
    select * into account from cofra_bank_accounts where id = p_account and user_id = me;
    perform require_verified(me);
    if is_usable(account) is not true then
      raise exception 'The bank knows this account under another name. You can use it once Orvanta has approved it.'
        using errcode = '42501';
    end if;
    perform use_permit(me, p_id::text, p_amount);
    perform request_withdrawal(p_id, me, p_amount, account.bank || ' ' || account.number);
  elsif kobo(known.amount) <> p_amount then
    raise exception 'You have already asked for %. Close this and begin again for more.',
      in_words(kobo(known.amount))
      using errcode = 'PT409';
  end if;
  return jsonb_build_object('ok', true);
end
$$;

create function cofra_transition_withdrawal(
  p_request_id uuid, p_action text, p_actor_uid uuid, p_reason text, p_settlement_reference text
) returns jsonb
language plpgsql security definer set search_path = public as $$
declare
  request cofra_payout_requests;
  next_status text;
  allowed_from text[];
  fee bigint;
begin
  perform require_own_id(p_actor_uid);
  if not has_staff_role('super_admin', 'finance_admin') then
    raise exception 'Only finance staff decide on withdrawals.' using errcode = '42501';
  end if;
  -- A receipt and a refund lock the payment before its early share, too.
  perform lock_release(receivable_id) from cofra_brovik_releases where id = (
    select (metadata ->> 'releaseId')::uuid from cofra_payout_requests where id = p_request_id
  );
  -- Locked, so that of two decisions at the same time the second one finds the first one made.
  select * into request from cofra_payout_requests where id = p_request_id for update;
  if not found then
    raise exception 'This withdrawal does not exist.' using errcode = 'P0002';
  end if;
  if request.uid = p_actor_uid then
    raise exception 'Somebody else has to decide on your own withdrawal.' using errcode = '42501';
  end if;

  select move.next_status, move.allowed_from into next_status, allowed_from
  from (values
    ('approve', 'approved', '{pending, simulation_pending, held}'::text[]),
    ('hold', 'held', '{pending, simulation_pending, approved}'),
    ('reject', 'rejected', '{pending, simulation_pending, held, approved}'),
    ('settle', 'settled', '{approved}')
  ) move (action, next_status, allowed_from)
  where action = p_action;
  -- Whoever has missed the answer decides the same again. The audit names the newest reference.
  if request.status = next_status and request.metadata ->> 'decidedBy' = p_actor_uid::text
    and request.metadata ->> (case next_status when 'settled' then 'settlementNote' else 'reviewNote' end)
      is not distinct from p_reason
  then
    update cofra_payout_requests
    set metadata = metadata || jsonb_build_object('settlementReference', p_settlement_reference)
    where id = p_request_id and next_status = 'settled';
    return jsonb_build_object('ok', true);
  end if;
  if request.status = any (allowed_from) is not true then
    raise exception 'This withdrawal is %. It can’t be % now.',
      replace(request.status, '_', ' '), coalesce(next_status, p_action)
      using errcode = '55000';
  end if;

  if request.metadata ? 'releaseId' then
    -- Nothing is reserved for an early share: it is still held.
    if next_status = 'settled' then
      perform pay_early_share(request);
    end if;
    update cofra_brovik_releases set cc_governance_status = next_status
    where id = (request.metadata ->> 'releaseId')::uuid;
  elsif next_status = 'rejected' then
    perform move_money('reject', request.id::text, jsonb_build_object(
      'reserve:' || request.uid, -kobo(request.amount), 'wallet:' || request.uid, kobo(request.amount)
    ));
  elsif next_status = 'settled' then
    if (select balance from cofra_wallets where user_id = request.uid) < disputed_money(request.uid) then
      raise exception 'There is an open case, and too little would stay in this wallet. Hold or reject the withdrawal.'
        using errcode = '55000';
    end if;
    perform require_verified(request.uid, request.bank_account_id);
    fee := kobo((request.metadata ->> 'fee')::numeric);
    perform move_money('settle', request.id::text, jsonb_build_object(
      'reserve:' || request.uid, -kobo(request.amount),
      'outside', kobo(request.amount) - fee,
      'platform', fee
    ));
  end if;
  update cofra_payout_requests
  set status = next_status,
    approved_at = case next_status when 'approved' then now() else approved_at end,
    settled_at = case next_status when 'settled' then now() end,
    rejected_at = case next_status when 'rejected' then now() end,
    updated_at = now(),
    metadata = metadata || jsonb_build_object('decidedBy', p_actor_uid) || case next_status
      when 'settled' then jsonb_build_object(
        'settlementReference', p_settlement_reference, 'settlementNote', p_reason
      )
      else jsonb_build_object('reviewNote', p_reason)
    end
  where id = p_request_id;
  perform note_decision(
    p_actor_uid,
    case next_status when 'settled' then 'settlement_processed' else 'payout_' || next_status end,
    'wallet_payout_request',
    p_request_id::text
  );
  -- The person's phone follows the wallet, and loads the history again.
  update cofra_wallets set balance = balance where user_id = request.uid;
  return jsonb_build_object('ok', true);
end
$$;
