-- How an order goes on, by the rules that phones follow, too (contract/tailoringOrders.ts).

create function stage_of(job brovik_orders) returns text
language sql immutable as $$
  select case when job.status = 'ready' and order_rules() -> 'stages' ? job.handover_status
    then job.handover_status else job.status end
$$;

create function is_later(stage text, other text) returns boolean
language sql immutable as $$
  select array_position(stages, stage) > array_position(stages, other)
  from (select array(select jsonb_array_elements_text(order_rules() -> 'stages')) as stages) way
$$;

create function meets(job brovik_orders, condition text) returns boolean
language sql stable security definer set search_path = public as $$
  select case condition
    when 'isUnpaid' then is_refunded(job) or not has_money(job) or job.status = 'draft'
    when 'isNotRefunded' then not is_refunded(job)
    when 'isForNobodyInOrvanta' then not has_account(job.client_uid)
    when 'isBackFromPartners' then not exists (
      select from brovik_sublets
      where parent_order_id = job.id and status not in ('approved', 'completed', 'cancelled', 'disputed')
    )
  end
$$;

create function require_step(job brovik_orders, stage text) returns void
language plpgsql stable as $$
declare
  step jsonb := order_rules() -> 'steps' -> stage;
  condition text;
begin
  if step -> 'from' ? stage_of(job) is not true then
    raise exception 'This order is % now, and so it can’t become %.',
      replace(stage_of(job), '_', ' '), replace(stage, '_', ' ') using errcode = 'PT409';
  end if;
  for condition in select jsonb_array_elements_text(step -> 'needs') loop
    if not meets(job, condition) then
      raise exception '%', order_rules() -> 'conditions' ->> condition using errcode = 'PT409';
    end if;
  end loop;
end
$$;

-- Entries of the timeline that tell of a step.
create function steps_in(timeline jsonb) returns jsonb
language sql immutable as $$
  select jsonb_path_query_array(timeline, '$[*] ? (exists (@.status) || exists (@.to))')
$$;

-- Takes the step that a phone has made, once. Its entry in the timeline names the stage that it was made from:
-- if the order has gone on since, only a later stage counts.
create function with_step(stored brovik_orders, written brovik_orders) returns brovik_orders
language plpgsql stable as $$
declare
  next_stage text;
  made_from text;
  is_current boolean;
begin
  select (array_agg(entry ->> 'from' order by place))[1], (array_agg(entry ->> 'to' order by place desc))[1]
  into made_from, next_stage
  from jsonb_array_elements(written.timeline) with ordinality listed (entry, place)
  where entry ? 'from' and not stored.timeline @> jsonb_build_array(entry);
  is_current := made_from = stage_of(stored);
  if made_from is null then
    -- Older phones name none, and write whole orders, perhaps from an old copy.
    is_current := written.timeline @> steps_in(stored.timeline);
    next_stage := case
      when not is_current then stage_of(stored)
      when written.status = stored.status then written.handover_status
      else written.status
    end;
  end if;
  written.status := stored.status;
  written.handover_status := stored.handover_status;
  if next_stage in (stage_of(stored), stored.handover_status)
    or next_stage = 'assigned' and stored.status <> 'pending'
    or made_from is null and order_rules() -> 'steps' -> next_stage -> 'from' ? stage_of(stored) is not true
  then
    return written;
  end if;
  if not is_current and not is_later(next_stage, stage_of(stored)) then
    raise exception 'This order is % by now, so it doesn’t become %.',
      replace(stage_of(stored), '_', ' '), replace(next_stage, '_', ' ') using errcode = 'PT409';
  end if;
  perform require_step(stored, next_stage);
  return at_stage(written, next_stage);
end
$$;

-- The garment has to be received anew.
create function without_receipt(job brovik_orders) returns brovik_orders
language sql immutable as $$
  select jsonb_populate_record(job, jsonb_object_agg(name, null)) from unnest('{
    receipt_evidence_id, receipt_eligibility_started_at, receipt_source, receipt_confirmed_at, received_by,
    received_total, received_bill, dispute_eligibility_expires_at, return_eligibility_expires_at, delivered_at_ms
  }'::text[]) name
$$;

create function at_stage(job brovik_orders, stage text) returns brovik_orders
language plpgsql stable as $$
begin
  if has_left(stage) then
    perform require_packing_film(job.packaging_evidence_id, 'order', job.id, job.policy_snapshot);
  end if;
  -- The client has to fetch it, or to confirm the receipt, also if they have deleted it from their list.
  if stage = 'ready' or has_left(stage) then
    job.hidden_from_client := false;
  end if;
  if stage in ('prepare_handover', 'evidence_complete') or has_left(stage) then
    job.handover_status := stage;
    -- The client has confirmed the receipt before the order was reopened.
    job.status := case when has_left(stage) and job.receipt_confirmed_at is not null then 'delivered' else job.status end;
    return job;
  end if;
  if job.status = 'delivered' and not is_paid_in_cofra(job) then
    job := without_receipt(job);
  end if;
  job.status := stage;
  job.handover_status := case
    when stage <> 'ready' then case when stage in ('delivered', 'cancelled') then job.handover_status else 'production' end
    -- A packaging video can't be taken again.
    when job.packaging_evidence_id is null then 'ready'
    else 'evidence_complete'
  end;
  return job;
end
$$;
