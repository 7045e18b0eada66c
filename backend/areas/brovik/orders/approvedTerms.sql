-- Whose an order is, and what its client has agreed to.

-- The request that an order was made of, with the terms that its client has approved.
create function request_to(business text, request_id text) returns brovik_job_requests
language sql stable security definer set search_path = public as $$
  select * from brovik_job_requests where id = request_id and receiver_uid = business
$$;

create function approved_request(job brovik_orders) returns brovik_job_requests
language plpgsql stable as $$
declare
  request brovik_job_requests := request_to(job.business_uid, job.job_request_id);
begin
  if request.id is null then
    raise exception 'The request of this order was not sent to you.';
  end if;
  if coalesce(request.negotiation_status, '') in ('', 'tailor_proposed') then
    raise exception 'The client has not approved the terms of this request yet.';
  end if;
  if job.subtotal > request.labour_amount or job.fabric_cost > coalesce(request.fabric_cost, 0) then
    raise exception 'The client has approved % for the work and % for fabric, and no more.',
      in_words(kobo(request.labour_amount)), in_words(kobo(coalesce(request.fabric_cost, 0)));
  end if;
  return request;
end
$$;

-- One order at a time bills a request. Whether others do is looked up while the request is locked.
create function require_free_request(job brovik_orders) returns void
language plpgsql security definer set search_path = public as $$
begin
  perform from brovik_job_requests where id = job.job_request_id for update;
  if exists (
    select from brovik_orders
    where job_request_id = job.job_request_id and id <> job.id and status not in ('draft', 'cancelled')
  ) then
    raise exception 'There is another order for this request already.' using errcode = 'PT409';
  end if;
end
$$;

-- The ids of orders can be foretold from those of their requests and sales. Whoever took one first would lock
-- out the business that accepts the request.
create function is_named_after_another(job brovik_orders) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (
    select from brovik_job_requests
    where starts_with(job.id, 'BM-') and id = substr(job.id, 4) and id is distinct from job.job_request_id
  ) or exists (
    select from brovik_market_agreements
    where id = replace(job.id, 'BM-MKT-', 'MAG-') and id is distinct from job.payload ->> 'marketAgreementId'
  )
$$;

-- An order of a request is billed to the request's sender, by the terms approved there.
create function with_client(written brovik_orders) returns brovik_orders
language plpgsql stable as $$
declare
  request brovik_job_requests;
begin
  if written.job_request_id is not null then
    request := approved_request(written);
    if request.workflow_stage = 'rejected' then
      raise exception 'You have declined this request, and its client was told.' using errcode = 'PT409';
    end if;
    written.client_uid := request.sender_uid;
    written.agreed_labour_amount := request.labour_amount;
    written.agreed_fabric_cost := request.fabric_cost;
    written.agreed_total_amount := request.total_amount;
    written.labour_withdrawal_percent := request.labour_withdrawal_percent;
    written.fabric_withdrawal_percent := request.fabric_withdrawal_percent;
    written.negotiation_status := request.negotiation_status;
    written.proposal_version := request.proposal_version;
    written.client_approved_at := request.client_approved_at;
    written.tailor_accepted_at := request.tailor_accepted_at;
  end if;
  -- Clients without an account may have any other id. Some have had one.
  written.client_uid := case when has_account(written.client_uid) then written.client_uid end;
  if written.client_uid is not null then
    if not may_bill(written.business_uid, written.client_uid) then
      raise exception 'Connect with this client first. Then the order shows in their Orvanta, too.';
    end if;
    perform require_reach(written.client_uid);
  end if;
  return written;
end
$$;
