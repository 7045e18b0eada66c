-- Stands in the place of the recipient's push token, which no other phone gets to know.
create function orvanta_get_fcm_token(p_user_id text) returns jsonb
language plpgsql security definer set search_path = public as $$
declare
  new_ticket text := encode(gen_random_bytes(24), 'hex');
begin
  if may_notify(caller_uid(), p_user_id) is not true or not exists (
    select from ov_devices
    where user_id = as_uuid(p_user_id) and push_token is not null and revoked_at is null
  ) then
    return jsonb_build_object('ok', false);
  end if;
  insert into push_tickets values (new_ticket, caller_uid(), p_user_id, now() + interval '5 minutes');
  return jsonb_build_object('ok', true, 'token', new_ticket);
end
$$;

-- What a push about a record says, by the name of the field with its id. "state" is where the record
-- stands, to tell whether there is anything to announce.
create function pushed_record(id_field text, record_id text) returns jsonb
language sql stable as $$
  select case id_field
    when 'handshakeId' then (
      select jsonb_build_object(
        'handshakeId', id, 'shopId', shop_id, 'state', status,
        'clientUid', client_uid, 'businessUid', business_uid
      )
      from brovik_business_handshakes where id = record_id
    )
    when 'cardId' then (
      select jsonb_build_object(
        'cardId', card_id, 'state', status, 'clientUid', client_uid, 'businessUid', business_uid
      )
      from brovik_business_handshakes where card_id = record_id and type = 'business_card'
      order by updated_at desc limit 1
    )
    when 'requestId' then (
      select jsonb_build_object(
        'requestId', id,
        'jobRef', payload -> 'jobRef',
        'garmentType', coalesce(garment_type, 'job'),
        'proposalVersion', proposal_version,
        'context', case when is_purchase(payload) then 'market' else 'job' end,
        'marketListingId', payload -> 'marketListingId',
        'marketListingTitle', payload -> 'marketListingSnapshot' -> 'title',
        'state', case when workflow_stage = 'rejected' then 'rejected' else negotiation_status end,
        'clientUid', sender_uid, 'businessUid', receiver_uid
      )
      from brovik_job_requests where id = record_id
    )
    when 'piId' then (
      select jsonb_build_object(
        'piId', id, 'piNo', serial_no, 'orderId', order_id, 'state', delivery_status,
        'clientUid', client_uid, 'businessUid', tailor_uid
      )
      from brovik_invoices where id = record_id
    )
    when 'orderId' then (
      select jsonb_build_object(
        'orderId', id, 'serialNo', coalesce(nullif(serial_no, ''), 'Your order'), 'state', status,
        'stars', (select overall_rating from brovik_job_ratings where order_id = job.id),
        'clientUid', client_uid, 'businessUid', business_uid
      )
      from brovik_orders job where id = record_id
    )
    when 'agreementId' then (
      select jsonb_build_object(
        'agreementId', id, 'listingId', listing_id, 'status', fulfilment_status,
        'marketListingTitle', coalesce(listing_snapshot ->> 'title', 'Market garment'),
        'state', fulfilment_status, 'clientUid', buyer_uid, 'businessUid', seller_uid
      )
      from brovik_market_agreements where id = record_id
    )
  end
$$;

create function pushed_names(record jsonb) returns jsonb
language sql stable as $$
  select jsonb_build_object(
    'clientName', coalesce((
      select nullif(display_name, '') from ov_users where id = as_uuid(record ->> 'clientUid')
    ), 'A client'),
    'businessName', business_name_of(record ->> 'businessUid')
  )
$$;
