create policy "both sides read requests" on brovik_job_requests
  for select using (
    (select caller_uid()) in (sender_uid, receiver_uid)
    and (select caller_uid()) <> all (hidden_from)
  );
create policy "clients send them" on brovik_job_requests
  for insert with check ((select caller_uid()) in (sender_uid, receiver_uid));
create policy "both sides move them on" on brovik_job_requests
  for update using ((select caller_uid()) in (sender_uid, receiver_uid));
create policy "both sides delete them from their own list" on brovik_job_requests
  for delete using ((select caller_uid()) in (sender_uid, receiver_uid));

grant insert (
  id, sender_uid, receiver_uid, client_id, business_id, workflow_stage, title, description,
  garment_type, global_garment_id, business_garment_id, garment_image, garment_snapshot, pieces,
  embroidery, lining, fabric_source, fabric_type, global_fabric_id, fabric_qty, delivery_method,
  fabric_image, style_image, style_references, style_reference_snapshot, tryon_note, client_note,
  business_note, measurements, labour_amount, fabric_cost, total_amount,
  labour_withdrawal_percent, fabric_withdrawal_percent, negotiation_status, proposal_version,
  payload
), update (
  workflow_stage, business_note, labour_amount, fabric_cost, total_amount,
  labour_withdrawal_percent, fabric_withdrawal_percent, negotiation_status, proposal_version,
  payload
) on brovik_job_requests to anon;

alter publication supabase_realtime add table brovik_job_requests;

create trigger values_once before insert or update on brovik_job_requests
  for each row execute function keep_values_once(
    'payload', 'fromUid', 'toUid', 'clientName', 'clientPhone', 'baseTailoringAmount', 'subtotal'
  );

create function is_purchase(payload jsonb) returns boolean
language sql immutable as $$
  select coalesce(
    lower(coalesce(payload ->> 'requestKind', payload ->> 'requestType')) = 'market_purchase', false
  )
$$;

-- A client who got no answer has changed the request since, or chosen another business. What nobody has
-- answered makes room for it.
create function replace_requests(ids jsonb, client text) returns void
language sql as $$
  update brovik_job_requests request
  set status = 'cancelled', workflow_stage = 'cancelled', hidden_from = hidden_from || client,
    updated_at = now()
  where ids ? id and sender_uid = client and workflow_stage = 'pending_review'
    and not exists (select from brovik_market_agreements where request_id = request.id)
$$;

create function new_request(written brovik_job_requests) returns brovik_job_requests
language plpgsql security definer set search_path = public as $$
begin
  if written.sender_uid is distinct from caller_uid() then
    raise exception 'Only the client can send a request.';
  end if;
  -- Who has a garment on the market sells it, with or without a profile.
  if written.receiver_uid = written.sender_uid or not is_purchase(written.payload) and not exists (
    select from brovik_business_profiles where owner_uid = written.receiver_uid and is_active
  ) then
    raise exception 'This business takes no requests on Orvanta.' using errcode = 'PT404';
  end if;
  perform require_reach(written.receiver_uid);
  if exists (select from brovik_orders where id = 'BM-' || written.id) then
    raise exception 'This id belongs to an order.';
  end if;
  perform replace_requests(written.payload -> 'replaces', written.sender_uid);
  written.status := 'pending';
  written.workflow_stage := 'pending_review';
  written.negotiation_status := null;
  written.proposal_version := 0;
  written.proposal_by := null;
  written.proposal_sent_at := null;
  written.client_approved_at := null;
  written.tailor_accepted_at := null;
  written.business_note := null;
  written.labour_amount := null;
  written.fabric_cost := null;
  written.total_amount := null;
  written.labour_withdrawal_percent := null;
  written.fabric_withdrawal_percent := null;
  written.hidden_from := '{}';
  written.created_at := now();
  written.updated_at := now();
  written.payload := written.payload - 'replaces' || '{"proposalHistory": []}' || (
    select jsonb_build_object('fromName', display_name, 'fromPhone', phone)
    from ov_users where id = as_uuid(written.sender_uid)
  );
  return case when is_purchase(written.payload) then new_purchase(written) else written end;
end
$$;

create function has_deleted_request(request_id text, person text) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (select from brovik_job_requests where id = request_id and person = any (hidden_from))
$$;

create function guard_request() returns trigger
language plpgsql as $$
begin
  if tg_op = 'UPDATE' then
    return moved_request(old, new);
  end if;
  if has_deleted_request(new.id, caller_uid()) then
    raise exception 'You have deleted this request. If the tailor should have it after all, send it again.'
      using errcode = 'PT409';
  end if;
  if is_stored(tg_table_name, new.id) then
    return new;
  end if;
  return new_request(new);
end
$$;

create trigger guard_request before insert or update on brovik_job_requests
  for each row when (is_written_by_phone()) execute function guard_request();

-- The other side keeps the request. What a business deletes before there is an order or a sale, it declines, also
-- if it has accepted the terms.
create function hide_request(request_id text, person text) returns void
language sql security definer set search_path = public as $$
  update brovik_job_requests request
  set hidden_from = hidden_from || person,
    workflow_stage = case
      when person = sender_uid or workflow_stage not in ('pending_review', 'negotiating', 'technical_confirmed')
        or exists (select from brovik_orders where job_request_id = request.id)
        or exists (select from brovik_market_agreements sale where sale.request_id = request.id)
      then workflow_stage
      else 'rejected'
    end
  where id = hide_request.request_id and person in (sender_uid, receiver_uid) and person <> all (hidden_from)
$$;

create function guard_request_deletion() returns trigger
language plpgsql as $$
begin
  perform hide_request(old.id, caller_uid());
  return null;
end
$$;

create trigger guard_request_deletion before delete on brovik_job_requests
  for each row when (is_written_by_phone()) execute function guard_request_deletion();
