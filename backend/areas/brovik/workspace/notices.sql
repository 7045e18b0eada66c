create policy "recipients and senders read notices" on items
  for select using ((select caller_uid()) in (owner_id, sender_uid));
create policy "people notify those they do business with" on items
  for insert with check (may_notify((select caller_uid()), owner_id));
create policy "people mark their notices as read" on items
  for update using (owner_id = (select caller_uid()));

grant insert (
  id, parent_id, owner_id, type, "clientUid", "clientPhone", "clientName", action, "sourceId",
  priority, status, "createdAt", "updatedAt", metadata
), update (read, "readAt") on items to anon;

alter publication supabase_realtime add table items;

-- What a phone can tell the other side of a record, and who does. Names in braces are those of the record, or
-- of what the notice says beside it.
create function notice_texts() returns table (
  type text, id_field text, sender text, title text, message text
)
language sql immutable as $$
  values
    ('brovik_handshake_request', 'handshakeId', 'client', 'New Handshake Request',
      '{clientName} sent you a handshake request.'),
    ('brovik_handshake_accepted', 'handshakeId', 'business', 'Handshake Accepted',
      '{businessName} accepted your handshake.'),
    ('brovik_handshake_declined', 'handshakeId', 'business', 'Handshake Declined',
      '{businessName} declined your handshake.'),
    ('brovik_business_card', 'cardId', 'business', 'New Business Card',
      '{businessName} sent you a Business Card.'),
    ('brovik_job_request', 'requestId', 'client', 'New Incoming Job',
      '{clientName} sent a request: {garmentType}.'),
    ('brovik_market_interest', 'requestId', 'client', 'New Market Purchase Interest',
      '{clientName} is interested in {marketListingTitle}.'),
    ('brovik_job_terms_proposed', 'requestId', 'business', 'Tailor Sent Job Terms',
      '{businessName} sent pricing and withdrawal terms for your approval.'),
    ('brovik_market_terms_proposed', 'requestId', 'business', 'Market Bargain Updated',
      '{businessName} sent a ready-to-wear price and delivery proposal for your approval.'),
    ('brovik_job_request_accepted', 'requestId', 'business', 'Terms Accepted — Order Preparation',
      '{businessName} accepted the approved terms. Your order is now being prepared.'),
    ('brovik_job_request_declined', 'requestId', 'business', 'Job Request Declined',
      '{businessName} declined your job request.'),
    ('brovik_proforma_invoice', 'piId', 'business', 'New Proforma Invoice',
      '{businessName} sent you Proforma Invoice {piNo}.'),
    ('order_ready', 'orderId', 'business', 'Order Ready',
      '{serialNo} is ready for pickup or delivery.'),
    ('order_cancelled', 'orderId', 'business', 'Order Cancelled',
      '{serialNo} was cancelled by the tailor.'),
    ('order_reopened', 'orderId', 'business', 'Order Reopened',
      '{serialNo} was taken up again by the tailor.'),
    ('pickup_scheduled', 'orderId', 'business', 'Pickup Scheduled',
      '{serialNo} pickup has been scheduled for {date}.'),
    ('delivery_requested', 'orderId', 'business', 'Delivery Requested',
      '{serialNo} is going to be delivered to you.'),
    ('ready_for_pickup', 'orderId', 'business', 'Ready For Pickup', '{serialNo} can be picked up.'),
    ('out_for_delivery', 'orderId', 'business', 'Out For Delivery', '{serialNo} is on its way to you.'),
    ('brovik_verified_job_rating', 'orderId', 'client', 'New Verified Customer Rating',
      'A completed job received {stars}/5 stars.')
$$;

-- People act on what notices say, so the server writes them, for the record's other side only.
create function written_notice(notice items) returns items
language plpgsql stable security definer set search_path = public as $$
declare
  texts record;
  about jsonb;
  said record;
begin
  select * into texts from notice_texts() known where known.type = notice.type;
  about := pushed_record(texts.id_field, notice."sourceId");
  if (
    about ->> (texts.sender || 'Uid') = caller_uid()
    and notice.owner_id in (about ->> 'clientUid', about ->> 'businessUid')
  ) is not true then
    raise exception 'There is nothing to tell this person.' using errcode = 'PT404';
  end if;
  notice.title := texts.title;
  notice.message := texts.message;
  for said in
    select * from jsonb_each_text(about || pushed_names(about) || jsonb_build_object(
      'date', coalesce(left(nullif(notice.action ->> 'date', ''), 60), 'the selected date')
    ))
  loop
    notice.message := replace(notice.message, '{' || said.key || '}', coalesce(said.value, ''));
  end loop;
  return notice;
end
$$;

create function guard_notice() returns trigger
language plpgsql as $$
begin
  -- The server needs these ids for its own.
  if new.id like 'NOT-CF-%' then
    raise exception 'Only Cofra tells people about payments.';
  end if;
  new := written_notice(new);
  new.sender_uid := caller_uid();
  new.parent_id := new.owner_id;
  return new;
end
$$;

create trigger guard_notice before insert on items
  for each row when (is_written_by_phone()) execute function guard_notice();

create policy "auditors read what workspaces report" on commander_audit_events
  for select using (
    "actorUid" = (select caller_uid())
    or (select has_staff_role('super_admin', 'auditor', 'support_admin'))
  );
create policy "workspaces report in their owner's name" on commander_audit_events
  for insert with check ("actorUid" = (select caller_uid()));

grant insert (
  id, module, "eventType", title, "businessName", "businessPhone", "actorUid", "actorName",
  source, status, "previousStatus", "workflowStage", "requestId", "orderId", "orderSerialNo",
  "clientId", "clientUid", "clientName", "clientPhone", "tailorId", "tailorName", "noteId", note,
  "createdAt", "updatedAt", metadata
) on commander_audit_events to anon;
