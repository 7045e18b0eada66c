-- What the office does with reported problems.

create function answer_case(ticket_id uuid, words text, is_decision boolean default false) returns void
language plpgsql as $$
declare
  report brovik_dispute_cases;
begin
  -- An answer only begins the review. Any later state stays until the office decides on the next.
  update brovik_dispute_cases stored
  set status = case status when 'new' then 'in_review' else status end, updated_at = now()
  where id = ticket_id and is_open(stored) returning * into report;
  if report.id is null then
    raise exception 'This case has ended.' using errcode = 'PT409';
  end if;
  insert into brovik_case_messages (case_id, sender_role, body)
  values (report.id, 'customer_care', words);
  perform tell_others_of_message(report, null, case when is_decision then words end);
end
$$;

create function approve_return(ticket_id uuid) returns void
language plpgsql as $$
declare
  report brovik_dispute_cases;
  rules jsonb;
begin
  select * into report from brovik_dispute_cases where id = ticket_id for update;
  if exists (
    select from brovik_returns
    where report.transaction_id in (order_id, market_agreement_id) and is_under_way(brovik_returns)
  ) then
    raise exception 'A return is under way already.' using errcode = 'PT409';
  end if;
  if not exists (
    select from brovik_orders where id = report.transaction_id and receipt_confirmed_at is not null
    union all
    select from brovik_market_agreements
    where id = report.transaction_id and receipt_confirmed_at is not null
  ) then
    raise exception 'The client hasn’t received this yet.' using errcode = 'PT409';
  end if;
  rules := frozen_rules_of(report.transaction_type, report.transaction_id);
  insert into brovik_returns (
    customer_care_ticket_id, transaction_type, order_id, market_agreement_id, seller_uid, buyer_uid,
    status, resolution_type, return_type, reason, requested_outcome, approved_outcome,
    approved_at, approved_by_authority, handover_deadline_at, policy_version, policy_snapshot
  ) values (
    report.id, report.transaction_type,
    case report.transaction_type when 'order' then report.transaction_id end,
    case report.transaction_type when 'market' then report.transaction_id end,
    report.tb_uid, report.customer_uid, 'approved', report.requested_outcome, report.requested_outcome,
    report.issue_reason, report.requested_outcome, report.requested_outcome, now(), 'Tovrin',
    now() + (rules #>> '{disputeReturn,operationalDeadlines,approvedReturnHandoverHours}')::numeric
      * interval '1 hour',
    report.policy_version, coalesce(rules, '{}')
  );
  perform answer_case(
    report.id, 'The return is approved. The client films the packing, then hands it over.', true
  );
end
$$;

create function payment_of_case(ticket_id uuid) returns cofra_receivables
language sql stable as $$
  select due from cofra_receivables due
  join brovik_dispute_cases report on transaction_id in (order_id, market_agreement_id)
  where report.id = ticket_id and due.status = 'paid_funds_governed'
  order by due.updated_at desc limit 1
$$;

-- By the office's decision, such as after a return. Returns what "refund_payment" does.
create function refund_case(ticket_id uuid, refund_no int, amount bigint) returns bigint
language plpgsql as $$
declare
  movement bigint;
begin
  movement := refund_payment((payment_of_case(ticket_id)).id, refund_no, amount);
  if movement is not null then
    perform answer_case(
      ticket_id, format('%s is back in the client’s Cofra wallet.', in_words(amount)), true
    );
  end if;
  return movement;
end
$$;

create function is_under_way(current brovik_returns) returns boolean
language sql immutable as $$ select current.status not in ('completed', 'cancelled') $$;

-- The office ends a return that nobody brings to its end, such as one that never arrived.
create function end_return(ticket_id uuid) returns void
language plpgsql as $$
declare
  words text := 'The return has ended. Nothing has to be sent or inspected any more.';
begin
  update brovik_returns current set status = 'cancelled', updated_at = now()
  where customer_care_ticket_id = ticket_id::text and is_under_way(current);
  if not found then
    raise exception 'This return has ended.' using errcode = 'PT409';
  end if;
  -- The return may go on after its case has ended.
  insert into brovik_case_messages (case_id, sender_role, body) values (ticket_id, 'customer_care', words);
  perform tell_others_of_message(report, null, words) from brovik_dispute_cases report where id = ticket_id;
end
$$;

-- What hasn't left the client stays there.
create function resolve_case(ticket_id uuid) returns void
language plpgsql as $$
begin
  update brovik_returns current set status = 'cancelled', updated_at = now()
  where customer_care_ticket_id = ticket_id::text and is_under_way(current)
    and return_handover_at is null;
  perform answer_case(ticket_id, 'This case is resolved.', true);
  update brovik_dispute_cases set status = 'resolved', updated_at = now() where id = ticket_id;
end
$$;
