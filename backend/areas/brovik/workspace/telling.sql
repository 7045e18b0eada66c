-- Tells both sides what happens to their records, whoever writes them and on which road.

create function client_named(uid text, written text default null) returns text
language sql stable as $$
  select coalesce(
    nullif(trim(written), ''), (select nullif(display_name, '') from ov_users where id = as_uuid(uid)),
    'A client'
  )
$$;

create function facts_of(job brovik_orders) returns jsonb
language sql stable as $$
  select jsonb_build_object(
    'orderId', job.id,
    'serialNo', coalesce(nullif(job.serial_no, ''), 'Your order'),
    'garment', garment_of(job),
    'clientUid', job.client_uid,
    'clientName', client_named(job.client_uid, job.client_name),
    'businessUid', job.business_uid,
    'businessName', business_name_of(job.business_uid)
  )
$$;

create function tell_of_order() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  before text := coalesce(old.status, 'draft');
  left_entry jsonb := '[{"type": "other_side_left"}]';
  has_just_left boolean := new.timeline @> left_entry and coalesce(old.timeline @> left_entry, false) is false;
begin
  if new.status = 'draft' then
    return null;
  end if;
  if has_just_left and new.client_uid is null then
    -- Of what has arrived, at most cash has to be noted.
    if is_running(old) then
      perform tell(
        'order_client_left' || case when new.status = 'cancelled' then '/cancelled' else '' end, facts_of(old)
      );
    end if;
  elsif new.status = 'cancelled' and before not in ('draft', 'cancelled') then
    -- A sale ends by itself when its money goes back, of which "tell_of_refund" tells.
    if has_just_left or new.payload ->> 'marketAgreementId' is null then
      perform tell('order_cancelled' || case when has_just_left then '/closed' else '' end, facts_of(new));
    end if;
  elsif before = 'cancelled' and new.status <> 'cancelled' then
    perform tell('order_reopened', facts_of(new));
  elsif before = 'ready' and new.status not in ('ready', 'delivered') then
    -- They may be on their way to fetch it.
    perform tell('order_reopened/not_ready', facts_of(new));
  elsif new.status = 'ready' and before <> 'ready' then
    perform tell('order_ready', facts_of(new));
  end if;
  if has_left(new.handover_status) and has_left(old.handover_status) is not true then
    perform tell(
      case new.handover_status when 'dispatched' then 'order_dispatched' else 'order_handed_over' end
        -- After an alteration, the tailor has the money already.
        || case when is_paid_in_cofra(new) and new.receipt_confirmed_at is null then '/paid' else '' end,
      facts_of(new)
    );
  end if;
  return null;
end
$$;

create trigger tell_of_order after insert or update on brovik_orders
  for each row execute function tell_of_order();

create function tell_of_deleted_order() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform tell('order_cancelled/deleted', facts_of(old));
  return old;
end
$$;

-- After the guard, which may only hide it. Of a sale, "cancel_sale" tells.
create trigger tell_of_deleted_order before delete on brovik_orders
  for each row when (
    old.status not in ('draft', 'cancelled', 'delivered') and old.payload ->> 'marketAgreementId' is null
  ) execute function tell_of_deleted_order();

create function facts_of(request brovik_job_requests) returns jsonb
language sql stable as $$
  select jsonb_build_object(
    'requestId', request.id,
    'garment', coalesce(
      case when is_purchase(request.payload)
        then request.payload -> 'marketListingSnapshot' ->> 'title'
      end,
      nullif(request.garment_type, ''), 'a garment'
    ),
    'clientUid', request.sender_uid,
    'clientName', client_named(request.sender_uid),
    'businessUid', request.receiver_uid,
    'businessName', business_name_of(request.receiver_uid)
  )
$$;

create function tell_of_request() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  kind text := case when is_purchase(new.payload) then 'brovik_market_' else 'brovik_job_' end;
  of_purchase text := case kind when 'brovik_market_' then '/purchase' else '' end;
  event text;
begin
  if tg_op = 'INSERT' then
    event := case kind when 'brovik_market_' then 'brovik_market_interest' else 'brovik_job_request' end;
  elsif new.workflow_stage = 'rejected' and old.workflow_stage <> 'rejected' then
    event := case
      -- Its order or sale was deleted, which says so.
      when new.negotiation_status = 'declined' then null
      when new.receiver_uid = any (new.hidden_from) then 'brovik_job_request_declined/deleted'
      else 'brovik_job_request_declined' || of_purchase
    end;
  elsif (new.negotiation_status, new.proposal_version)
    is distinct from (old.negotiation_status, old.proposal_version)
  then
    event := case new.negotiation_status
      when 'tailor_proposed' then kind || 'terms_proposed'
      when 'client_countered' then kind || 'terms_countered'
      when 'client_approved' then kind || 'terms_approved'
      when 'tailor_accepted' then 'brovik_job_request_accepted' || of_purchase
    end;
  end if;
  if event is not null then
    perform tell(event, facts_of(new));
  end if;
  return null;
end
$$;

create trigger tell_of_request after insert or update on brovik_job_requests
  for each row execute function tell_of_request();

create function tell_of_handshake() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  is_card boolean := new.type is not distinct from 'business_card';
  event text := case new.status
    when 'pending_business_acceptance' then 'brovik_handshake_request'
    when 'delivered' then 'brovik_business_card'
    when 'accepted' then case when is_card then 'brovik_business_card_accepted' else 'brovik_handshake_accepted' end
    when 'declined' then case when not is_card then 'brovik_handshake_declined' end
  end;
begin
  if event is not null then
    perform tell(event, jsonb_build_object(
      'handshakeId', new.id,
      'cardId', new.card_id,
      'shopId', new.shop_id,
      'clientUid', new.client_uid,
      'clientName', client_named(new.client_uid),
      'businessUid', new.business_uid,
      'businessName', business_name_of(new.business_uid)
    ));
  end if;
  return null;
end
$$;

create trigger tell_of_new_handshake after insert on brovik_business_handshakes
  for each row execute function tell_of_handshake();
create trigger tell_of_handshake after update on brovik_business_handshakes
  for each row when (new.status <> old.status) execute function tell_of_handshake();

create function tell_of_invoice() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  if tg_op = 'INSERT' or old.delivery_status <> 'sent' or new.sent_in_app_at is distinct from old.sent_in_app_at then
    perform tell('brovik_proforma_invoice', jsonb_build_object(
      'piId', new.id,
      'piNo', new.serial_no,
      -- It goes out once more with each new price.
      'amount', in_words(kobo(new.balance)),
      'orderId', new.order_id,
      'clientUid', new.client_uid,
      'businessUid', new.tailor_uid,
      'businessName', business_name_of(new.tailor_uid)
    ));
  end if;
  return null;
end
$$;

create trigger tell_of_invoice after insert or update on brovik_invoices
  for each row when (new.delivery_status = 'sent' and new.client_visible)
  execute function tell_of_invoice();

create function facts_of(sale brovik_market_agreements) returns jsonb
language sql stable as $$
  select jsonb_build_object(
    'agreementId', sale.id,
    'listingId', sale.listing_id,
    'status', sale.fulfilment_status,
    'garment', coalesce(nullif(sale.listing_snapshot ->> 'title', ''), 'Your garment'),
    'clientUid', sale.buyer_uid,
    'clientName', client_named(sale.buyer_uid),
    'businessUid', sale.seller_uid,
    'businessName', business_name_of(sale.seller_uid)
  )
$$;

create function tell_of_sale() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform tell(
    'brovik_market_fulfilment/' || new.fulfilment_status
      || case when new.fulfilment_status <> 'delivered' and new.delivery_method = 'pickup' then '_for_pickup'
        else '' end,
    facts_of(new)
  );
  return null;
end
$$;

create trigger tell_of_sale after update on brovik_market_agreements
  for each row when (
    new.fulfilment_status <> old.fulfilment_status
    and new.fulfilment_status in ('packaged', 'in_transit', 'delivered')
  ) execute function tell_of_sale();

create function tell_of_rating() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform tell('brovik_verified_job_rating', facts_of(job) || jsonb_build_object('stars', new.overall_rating))
  from brovik_orders job where id = new.order_id;
  return null;
end
$$;

create trigger tell_of_rating after insert on brovik_job_ratings
  for each row execute function tell_of_rating();

create function tell_partner() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform tell('brovik_sublet', jsonb_build_object(
    'readerUid', new.recipient_business_uid,
    'noticeId', new.id,
    'title', new.title,
    'message', new.message
  ));
  return null;
end
$$;

create trigger tell_partner after insert on brovik_sublet_notifications
  for each row execute function tell_partner();

create function tell_of_case() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform tell('brovik_dispute_case', jsonb_build_object(
    'readerUid', new.recipient_uid,
    'caseId', new.customer_care_ticket_id,
    'side', case
      when exists (
        select from brovik_dispute_cases
        where id = new.customer_care_ticket_id and customer_uid = new.recipient_uid
      ) then 'individual' else 'business'
    end,
    'title', new.title,
    'message', new.message
  ));
  return null;
end
$$;

create trigger tell_of_case after insert on brovik_action_events
  for each row execute function tell_of_case();

-- Whoever answers an offer, or goes on with its work, has done what waited for them.
create function resolve_partner_notices() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  update brovik_sublet_notifications
  set read_at = coalesce(read_at, now()), resolved_at = now()
  where recipient_business_uid = new.actor_business_uid and sublet_offer_id = new.sublet_offer_id
    and resolved_at is null;
  return null;
end
$$;

create trigger resolve_partner_notices after insert on brovik_sublet_audit_events
  for each row when (new.sublet_offer_id is not null) execute function resolve_partner_notices();
