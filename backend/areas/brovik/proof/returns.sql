create policy "both sides read returns" on brovik_returns
  for select using ((select caller_uid()) in (seller_uid, buyer_uid));

create policy "who reads the return reads its inspections" on brovik_return_inspections
  for select using (return_id in (select id from brovik_returns));

create policy "who reads the order reads its corrections" on brovik_job_correction_cycles
  for select using (order_id in (select id from brovik_orders));

-- Returns go one way: approved, return_evidence_complete, returning, inspection, completed. Each step is
-- one side's, and a step that is asked for again changes nothing.

create function lock_return(return_id text) returns brovik_returns
language plpgsql as $$
declare
  found_return brovik_returns;
begin
  select * into found_return from brovik_returns
  where id = return_id and caller_uid() in (seller_uid, buyer_uid) for update;
  if found_return.id is null then
    raise exception 'This return isn’t there any more.' using errcode = 'PT404';
  end if;
  if found_return.return_handover_at is null and exists (
    select from brovik_dispute_cases report
    where id::text = found_return.customer_care_ticket_id and not is_open(report)
  ) then
    raise exception 'The case about this return has ended. Nothing has to be sent back.'
      using errcode = 'PT409';
  end if;
  return found_return;
end
$$;

create function refuse_return_step(current brovik_returns) returns void
language plpgsql as $$
begin
  raise exception 'This step isn’t possible while the return is "%".', replace(current.status, '_', ' ')
    using errcode = 'PT409';
end
$$;

-- The time that the frozen rules leave for a step, or null.
create function deadline_after(current brovik_returns, period text) returns timestamptz
language sql stable as $$
  select now() + (current.policy_snapshot #>> array['disputeReturn', 'operationalDeadlines', period])::numeric
    * interval '1 hour'
$$;

create function brovik_attach_return_evidence(p_return_id text, p_evidence_id text, p_stage text)
returns brovik_returns
language plpgsql security definer set search_path = public as $$
declare
  current brovik_returns := lock_return(p_return_id);
  is_buyers boolean := p_stage = 'ic_return_packaging';
begin
  if p_stage not in ('ic_return_packaging', 'tb_return_opening') then
    raise exception 'There is no such film.';
  end if;
  if caller_uid() <> (case when is_buyers then current.buyer_uid else current.seller_uid end) then
    raise exception 'This film is for the other side to take.';
  end if;
  if p_evidence_id in (current.ic_return_packaging_evidence_id, current.tb_return_opening_evidence_id) then
    return current;
  end if;
  if not exists (
    select from brovik_transaction_evidence
    where id = p_evidence_id and return_id = current.id and created_by_uid = caller_uid()
      and evidence_type = p_stage || '_video'
  ) then
    raise exception 'Record and upload the video first.';
  end if;
  if is_buyers and current.status in ('approved', 'prepare_return') then
    update brovik_returns
    set ic_return_packaging_evidence_id = p_evidence_id, status = 'return_evidence_complete',
      updated_at = now()
    where id = current.id returning * into current;
  elsif not is_buyers and current.status = 'returning' then
    update brovik_returns
    set tb_return_opening_evidence_id = p_evidence_id, status = 'inspection', tb_received_at = now(),
      inspection_started_at = now(), updated_at = now(),
      inspection_deadline_at = deadline_after(current, 'tbReturnedItemInspectionHours')
    where id = current.id returning * into current;
  else
    perform refuse_return_step(current);
  end if;
  return current;
end
$$;

create function brovik_dispatch_approved_return(p_return_id text) returns brovik_returns
language plpgsql security definer set search_path = public as $$
declare
  current brovik_returns := lock_return(p_return_id);
begin
  if caller_uid() <> current.buyer_uid then
    raise exception 'Only the client can send it back.';
  end if;
  if current.return_handover_at is not null then
    return current;
  end if;
  if current.status <> 'return_evidence_complete' then
    perform refuse_return_step(current);
  end if;
  update brovik_returns
  set status = 'returning', return_handover_at = now(), updated_at = now(),
    transit_deadline_at = deadline_after(current, 'returnTransitTimeoutHours')
  where id = current.id returning * into current;
  perform tell_side(
    current.seller_uid, 'brovik_return_dispatched', 'A return is on its way',
    'Film the opening when it arrives, then inspect it.', current.customer_care_ticket_id::uuid
  );
  return current;
end
$$;

create function brovik_submit_return_inspection(
  p_return_id text, p_packaging_condition text, p_item_condition text, p_correct_item boolean,
  p_appears_altered boolean, p_appears_used boolean, p_post_delivery_damage boolean,
  p_media_evidence_ids text[], p_notes text, p_decision text, p_rejection_reason text
) returns brovik_returns
language plpgsql security definer set search_path = public as $$
declare
  current brovik_returns := lock_return(p_return_id);
  is_contested boolean := p_decision = 'reject_return' or p_appears_altered or p_appears_used
    or p_post_delivery_damage or not p_correct_item;
  cycle int;
begin
  if caller_uid() <> current.seller_uid then
    raise exception 'Only the business can inspect what came back.';
  end if;
  if current.inspection_decision = p_decision then
    return current;
  end if;
  if current.status <> 'inspection' or current.inspection_completed_at is not null then
    perform refuse_return_step(current);
  end if;
  if trim(coalesce(p_packaging_condition, '')) = '' or trim(coalesce(p_item_condition, '')) = '' then
    raise exception 'Packaging condition and item condition are required.';
  end if;
  if p_decision not in (
    'accept_return', 'correction', 'alteration', 'remake', 'refund_review', 'reject_return'
  ) and not (p_decision = 'replacement' and current.transaction_type = 'market') then
    raise exception 'This decision isn’t possible here.';
  end if;
  if p_decision = 'reject_return' and trim(coalesce(p_rejection_reason, '')) = '' then
    raise exception 'A reason is required to reject a return.';
  end if;
  if is_contested and not exists (
    select from brovik_transaction_evidence
    where id = any (p_media_evidence_ids) and return_id = current.id
      and evidence_type = 'inspection_evidence'
  ) then
    raise exception 'Record inspection evidence of what you found first.';
  end if;
  insert into brovik_return_inspections (return_id, details) values (current.id, jsonb_build_object(
    'packagingCondition', p_packaging_condition,
    'itemCondition', p_item_condition,
    'correctItemReturned', p_correct_item,
    'appearsAltered', p_appears_altered,
    'appearsUsed', p_appears_used,
    'postDeliveryDamage', p_post_delivery_damage,
    'mediaEvidenceIds', p_media_evidence_ids,
    'notes', p_notes,
    'decision', p_decision,
    'rejectionReason', p_rejection_reason
  ));
  if current.transaction_type = 'order' and p_decision in ('correction', 'alteration', 'remake') then
    select coalesce(max(cycle_no), 0) + 1 into cycle
    from brovik_job_correction_cycles where order_id = current.order_id;
    insert into brovik_job_correction_cycles (order_id, cycle_no, details)
    values (current.order_id, cycle, jsonb_build_object('returnId', current.id, 'work', p_decision));
  end if;
  update brovik_returns
  set inspection_decision = p_decision, inspection_reason = p_rejection_reason,
    inspection_completed_at = now(), correction_cycle = cycle,
    -- The seller of a garment decides next whether it can be sold again.
    status = case transaction_type when 'order' then 'completed' else status end,
    completed_at = case transaction_type when 'order' then now() end,
    updated_at = now()
  where id = current.id returning * into current;
  -- The client reads the result there, also after the return has left the order.
  insert into brovik_case_messages (case_id, sender_user_id, sender_role, body)
  values (
    current.customer_care_ticket_id::uuid, current.seller_uid, 'business',
    concat_ws(
      ' ', 'The return has been inspected. Decision: ' || replace(p_decision, '_', ' ') || '.',
      nullif(trim(p_rejection_reason), '')
    )
  );
  perform tell_side(
    current.buyer_uid, 'brovik_return_inspected', 'Your return has been inspected',
    'The business has decided: ' || replace(p_decision, '_', ' ') || '.',
    current.customer_care_ticket_id::uuid
  );
  return current;
end
$$;

create function brovik_market_return_inventory_action(p_return_id text, p_action text)
returns brovik_returns
language plpgsql security definer set search_path = public as $$
declare
  current brovik_returns := lock_return(p_return_id);
begin
  if caller_uid() <> current.seller_uid or current.transaction_type <> 'market' then
    raise exception 'Only the seller of a garment can decide this.';
  end if;
  if p_action not in (
    'return_to_inventory', 'keep_unavailable', 'mark_damaged', 'unsuitable_for_resale'
  ) then
    raise exception 'There is no such decision.';
  end if;
  if current.inventory_action = p_action then
    return current;
  end if;
  if current.inspection_completed_at is null or current.inventory_action is not null then
    perform refuse_return_step(current);
  end if;
  if p_action = 'return_to_inventory' then
    update brovik_market_listings set quantity = quantity + 1, updated_at = now()
    where id = (select listing_id from brovik_market_agreements where id = current.market_agreement_id);
  end if;
  update brovik_returns
  set inventory_action = p_action, inventory_action_at = now(), status = 'completed',
    completed_at = now(), updated_at = now()
  where id = current.id returning * into current;
  return current;
end
$$;
