create policy "finance staff see withdrawals" on cofra_payout_requests
  for select using ((select has_staff_role('super_admin', 'finance_admin')));

alter publication supabase_realtime add table cofra_payout_requests;

-- Reserves the money until the staff have settled or rejected the withdrawal. Returns its id, or null
-- if there is not enough money in the wallet or nothing would be left after the fee.
create function request_withdrawal(owner_id uuid, amount numeric, fee numeric, bank_account text)
returns uuid
language plpgsql as $$
declare
  request_id uuid;
begin
  update cofra_wallets wallet
  set balance = balance - request_withdrawal.amount,
    reserved = reserved + request_withdrawal.amount
  where user_id = owner_id and balance >= request_withdrawal.amount
    and request_withdrawal.amount > fee;
  if not found then
    return null;
  end if;
  insert into cofra_payout_requests (uid, amount, bank_account_id, reason, metadata)
  values (
    owner_id, amount, bank_account, 'wallet_withdrawal',
    jsonb_build_object('fee', fee, 'netAmount', amount - fee)
  )
  returning id into request_id;
  return request_id;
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
begin
  perform require_own_id(p_actor_uid);
  if not has_staff_role('super_admin', 'finance_admin') then
    raise exception 'Only finance staff decide on withdrawals.' using errcode = '42501';
  end if;
  -- Locked, so that of two decisions at the same time the second one finds the first one made.
  select * into request from cofra_payout_requests where id = p_request_id for update;
  if not found then
    raise exception 'This withdrawal does not exist.' using errcode = 'P0002';
  end if;

  select move.next_status, move.allowed_from into next_status, allowed_from
  from (values
    ('approve', 'approved', '{pending, simulation_pending, held}'::text[]),
    ('hold', 'held', '{pending, simulation_pending, approved}'),
    ('reject', 'rejected', '{pending, simulation_pending, held, approved}'),
    ('settle', 'settled', '{approved}')
  ) move (action, next_status, allowed_from)
  where action = p_action;
  if request.status = any (allowed_from) is not true then
    raise exception 'This withdrawal is %. It can''t be % now.',
      replace(request.status, '_', ' '), coalesce(next_status, p_action)
      using errcode = '55000';
  end if;

  if next_status in ('rejected', 'settled') then
    update cofra_wallets
    set reserved = reserved - request.amount,
      balance = balance + case next_status when 'rejected' then request.amount else 0 end
    where user_id = request.uid;
  end if;
  update cofra_payout_requests
  set status = next_status,
    approved_at = case next_status when 'approved' then now() else approved_at end,
    settled_at = case next_status when 'settled' then now() end,
    rejected_at = case next_status when 'rejected' then now() end,
    updated_at = now(),
    metadata = metadata || case next_status
      when 'settled' then jsonb_build_object(
        'settlementReference', p_settlement_reference, 'settlementNote', p_reason
      )
      else jsonb_build_object('reviewNote', p_reason)
    end
  where id = p_request_id;
  return jsonb_build_object('ok', true);
end
$$;
