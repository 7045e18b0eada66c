-- The part of a payment that a business may ask for before its client has the order.

-- What the business may have before the receipt, in naira.
create function early_share_of(due cofra_receivables) returns numeric
language sql stable as $$
  select coalesce(
    (select initial_access_amount from cofra_brovik_releases where receivable_id = due.id),
    (
      select greatest(round(
        due.labour_amount * coalesce(labour_withdrawal_percent, 0) / 100
          + due.fabric_cost * coalesce(fabric_withdrawal_percent, 0) / 100 - due.paid_amount, 2
      ), 0)
      from brovik_orders
      where id = due.order_id and due.market_agreement_id is null and job_request_id is not null
    ),
    0
  )
$$;

create function open_early_share(release_id uuid) returns cofra_payout_requests
language sql stable as $$
  select * from cofra_payout_requests
  where metadata ->> 'releaseId' = release_id::text
    and status in ('pending', 'simulation_pending', 'held', 'approved')
$$;

create function end_early_share(release_id uuid, outcome text, note text) returns void
language sql as $$
  update cofra_brovik_releases set cc_governance_status = outcome
  where id = release_id and (open_early_share(id)).id is not null;
  update cofra_payout_requests
  set status = outcome,
    settled_at = case outcome when 'settled' then now() end,
    rejected_at = case outcome when 'rejected' then now() end,
    updated_at = now(),
    metadata = metadata || jsonb_build_object('reviewNote', note)
  where id = (open_early_share(release_id)).id
$$;

-- As the tailoring workspace reads it.
create function early_share_request(request cofra_payout_requests) returns jsonb
language sql stable as $$
  select jsonb_build_object(
    'id', request.id,
    'brovik_release_id', request.metadata -> 'releaseId',
    'cofra_reference', request.metadata -> 'cofraReference',
    'request_reference', 'GWR-' || upper(left(request.id::text, 8)),
    'request_state', case request.status
      when 'settled' then 'approved'
      when 'simulation_pending' then 'pending'
      when 'failed' then 'rejected'
      else request.status
    end,
    'requested_amount', request.amount,
    'cc_decision', nullif(request.status, 'pending'),
    'cc_decision_reason', request.metadata -> 'reviewNote',
    'created_at', request.created_at
  )
$$;

create function cofra_brovik_create_my_governed_request(p_session_token text, p_cofra_reference text)
returns jsonb
language plpgsql security definer set search_path = public as $$
declare
  me uuid := require_session(p_session_token);
  release cofra_brovik_releases;
  request cofra_payout_requests;
begin
  release := lock_release((
    select receivable_id from cofra_brovik_releases
    where cofra_reference = trim(p_cofra_reference) and tailor_uid = me::text
  ));
  if release.id is null then
    raise exception 'There is no payment to you with this reference.' using errcode = 'PT404';
  end if;
  request := open_early_share(release.id);
  if request.id is null then
    if release.wallet_transfer_state <> 'held' or release.initial_access_amount = 0 then
      raise exception 'Nothing of this payment can be asked for now.' using errcode = 'PT409';
    end if;
    insert into cofra_wallets (user_id) values (me) on conflict do nothing;
    insert into cofra_payout_requests (uid, amount, reason, metadata)
    values (me, release.initial_access_amount, 'brovik_governed_release', jsonb_build_object(
      'requestType', 'brovik_governed_release',
      'releaseId', release.id,
      'cofraReference', release.cofra_reference,
      'fee', 0,
      'netAmount', release.initial_access_amount
    ))
    returning * into request;
    update cofra_brovik_releases set cc_governance_status = 'pending' where id = release.id;
  end if;
  return early_share_request(request);
end
$$;

-- Moves an approved early share into the business's wallet.
create function pay_early_share(request cofra_payout_requests) returns void
language plpgsql as $$
declare
  release cofra_brovik_releases;
begin
  select * into release from cofra_brovik_releases where id = (request.metadata ->> 'releaseId')::uuid;
  perform move_money('early_share', release.receivable_id::text, jsonb_build_object(
    'held:' || release.receivable_id, -kobo(request.amount),
    'wallet:' || release.tailor_uid, kobo(request.amount)
  ));
  update cofra_brovik_releases
  set wallet_transfer_state = 'transferred', approved_wallet_amount = request.amount, updated_at = now()
  where id = release.id;
end
$$;
