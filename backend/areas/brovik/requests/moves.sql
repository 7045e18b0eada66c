create function has_same_terms(one brovik_job_requests, other brovik_job_requests) returns boolean
language sql immutable as $$
  select (
    coalesce(one.labour_amount, 0), coalesce(one.fabric_cost, 0), coalesce(one.total_amount, 0),
    coalesce(one.labour_withdrawal_percent, 0), coalesce(one.fabric_withdrawal_percent, 0)
  ) = (
    coalesce(other.labour_amount, 0), coalesce(other.fabric_cost, 0), coalesce(other.total_amount, 0),
    coalesce(other.labour_withdrawal_percent, 0), coalesce(other.fabric_withdrawal_percent, 0)
  )
$$;

-- Whether this side may move the request so, from the terms that it names.
create function is_legal_move(
  stored brovik_job_requests, written brovik_job_requests, is_client boolean
) returns boolean
language sql immutable as $$
  select stored.workflow_stage in ('pending_review', 'negotiating') and case written.negotiation_status
    when 'tailor_proposed' then
      not is_client
      and coalesce(stored.negotiation_status, '') not in ('client_approved', 'fixed_price_requested')
      and written.proposal_version = stored.proposal_version + 1
    when 'client_countered' then
      is_client
      and stored.negotiation_status = 'tailor_proposed'
      and written.proposal_version = stored.proposal_version + 1
    when 'client_approved' then
      is_client
      and stored.negotiation_status = 'tailor_proposed'
      and written.proposal_version = stored.proposal_version
      and has_same_terms(stored, written)
    when 'tailor_accepted' then
      not is_client
      and has_same_terms(stored, written)
      and case stored.negotiation_status
        when 'fixed_price_requested' then written.proposal_version in (0, 1)
        else stored.negotiation_status in ('client_approved', 'client_countered')
          and written.proposal_version = stored.proposal_version
          and not is_declined_counter(stored.payload)
      end
    else false
  end
$$;

create function with_proposal(
  stored brovik_job_requests, written brovik_job_requests, proposer text
) returns brovik_job_requests
language plpgsql stable as $$
declare
  of_market boolean := is_purchase(stored.payload);
  has_fabric boolean := not of_market and stored.fabric_source = 'tailor';
begin
  stored.labour_amount := round(written.labour_amount, 2);
  stored.fabric_cost := case when has_fabric then round(coalesce(written.fabric_cost, 0), 2) else 0 end;
  stored.labour_withdrawal_percent :=
    case when of_market then 0 else coalesce(written.labour_withdrawal_percent, 0) end;
  stored.fabric_withdrawal_percent :=
    case when has_fabric then coalesce(written.fabric_withdrawal_percent, 0) else 0 end;
  if stored.labour_amount > 0 is not true or stored.fabric_cost < 0 then
    raise exception 'Enter a price above zero.';
  end if;
  if stored.labour_withdrawal_percent not between 0 and 100
    or stored.fabric_withdrawal_percent not between 0 and 100
  then
    raise exception 'A withdrawal percentage must be between 0 and 100.';
  end if;
  stored.total_amount := stored.labour_amount + stored.fabric_cost;
  stored.proposal_version := written.proposal_version;
  stored.proposal_by := proposer;
  stored.proposal_sent_at := now();
  stored.client_approved_at := null;
  if of_market then
    stored.payload := stored.payload
      || purchase_terms(stored, case proposer when 'tailor' then written.payload else stored.payload end)
      || jsonb_build_object('marketCounterDeclined', proposer = 'client' and is_too_low(stored));
  end if;
  stored.payload := stored.payload || jsonb_build_object(
    'proposalHistory', stored.payload -> 'proposalHistory' || proposal_entry(stored, written)
  );
  return stored;
end
$$;

-- One round of the bargain, for the history that both sides see.
create function proposal_entry(request brovik_job_requests, written brovik_job_requests) returns jsonb
language sql stable as $$
  select jsonb_build_object(
    'version', request.proposal_version,
    'proposalVersion', request.proposal_version,
    'actor', request.proposal_by,
    'proposalBy', request.proposal_by,
    'negotiationStatus', written.negotiation_status,
    'labourAmount', request.labour_amount,
    'fabricCost', request.fabric_cost,
    'totalAmount', request.total_amount,
    'labourWithdrawalPercent', request.labour_withdrawal_percent,
    'fabricWithdrawalPercent', request.fabric_withdrawal_percent,
    'createdAt', floor(extract(epoch from now()) * 1000),
    'proposalSentAt', floor(extract(epoch from now()) * 1000)
  ) || case when is_purchase(request.payload) then purchase_entry(request.payload) else '{}' end
$$;

-- What the business notes on a request that it has accepted, such as the order made of it.
create function acceptance_notes(payload jsonb) returns jsonb
language sql immutable as $$
  select coalesce(jsonb_object_agg(key, value), '{}')
  from jsonb_each(payload)
  where value <> 'null' and key ~ '^(accepted|invoice|payment|financial|fulfilment|receipt|marketAgreement)'
$$;

-- Phones write whole requests, perhaps from an old copy. Nothing counts but the move that it makes.
create function moved_request(stored brovik_job_requests, written brovik_job_requests)
returns brovik_job_requests
language plpgsql stable as $$
declare
  is_client boolean := caller_uid() = stored.sender_uid;
  move text := coalesce(written.negotiation_status, '');
  is_repeated boolean := move = coalesce(stored.negotiation_status, '')
    and coalesce(written.proposal_version, 0) in (stored.proposal_version, 0)
    and has_same_terms(stored, written);
begin
  -- The request itself once more, as its first answer was lost. The business may have gone on since.
  if is_client and move in ('', 'fixed_price_requested') and coalesce(written.proposal_version, 0) = 0
    and written.workflow_stage is distinct from 'rejected'
  then
    return stored;
  end if;
  if move <> 'tailor_accepted'
    and (written.workflow_stage = 'rejected' or not is_repeated)
    and exists (select from brovik_market_agreements where request_id = stored.id)
  then
    raise exception 'This sale has been concluded on the latest terms.' using errcode = 'PT409';
  end if;
  if written.workflow_stage = 'rejected' then
    if stored.workflow_stage = 'rejected' then
      return stored;
    end if;
    if is_client or stored.workflow_stage not in ('pending_review', 'negotiating') then
      raise exception 'This request can’t be declined any more.' using errcode = 'PT409';
    end if;
    stored.workflow_stage := 'rejected';
    stored.updated_at := now();
    return stored;
  end if;
  if not is_repeated then
    if is_legal_move(stored, written, is_client) is not true then
      raise exception 'This request has changed meanwhile. Look at its latest terms and try again.'
        using errcode = 'PT409';
    end if;
    perform require_reach(case when is_client then stored.receiver_uid else stored.sender_uid end);
    if move in ('tailor_proposed', 'client_countered') then
      stored := with_proposal(stored, written, case when is_client then 'client' else 'tailor' end);
    elsif move = 'client_approved' then
      stored.client_approved_at := now();
    else
      stored.tailor_accepted_at := now();
      stored.proposal_version := greatest(stored.proposal_version, 1);
    end if;
    stored.negotiation_status := move;
    stored.status := case move when 'tailor_accepted' then 'accepted' else 'negotiating' end;
    stored.workflow_stage :=
      case move when 'tailor_accepted' then 'technical_confirmed' else 'negotiating' end;
  end if;
  if not is_client then
    stored.business_note := coalesce(written.business_note, stored.business_note);
    if stored.status = 'accepted' then
      stored.payload := stored.payload || acceptance_notes(written.payload);
    end if;
  end if;
  stored.updated_at := now();
  return stored;
end
$$;
