-- People don't keep Kelbo open, so they get a push about what others have done. Whoever takes a step stands in
-- the transaction's "news.actor", and hears nothing of it, as somebody may stand on both sides.

create function kelbo_reader(enquiry kelbo_enquiries, side text) returns uuid
language sql stable as $$
  select case
    when side = 'provider' then kelbo_owner_of('business:' || enquiry.to_business_id)
    -- Whoever has asked for a business, as long as they act for it.
    when kelbo_belongs_to(enquiry.from_user_id, enquiry.sender) then enquiry.from_user_id
    else kelbo_owner_of(enquiry.sender)
  end
$$;

create function tell_kelbo_side(event text, enquiry_id uuid, side text, more jsonb default '{}') returns void
language sql security definer set search_path = public as $$
  select tell('kelbo/' || event, jsonb_build_object(
    'caseId', id,
    'side', side,
    'party', case side when 'provider' then 'business:' || to_business_id else sender end,
    'readerUid', kelbo_reader(enquiry, side),
    'buyerName', kelbo_name_of(sender),
    'providerName', kelbo_name_of('business:' || to_business_id),
    'otherName', kelbo_name_of(case side when 'provider' then sender else 'business:' || to_business_id end)
  ) || more)
  from kelbo_enquiries enquiry where id = enquiry_id
$$;

create function other_kelbo_side(side text) returns text
language sql immutable as $$ select case side when 'buyer' then 'provider' else 'buyer' end $$;

create function tell_of_enquiry() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform set_config('news.actor', new.from_user_id::text, true);
  perform tell_kelbo_side('enquiry', new.id, 'provider');
  return null;
end
$$;

create trigger tell_of_enquiry after insert on kelbo_enquiries
  for each row execute function tell_of_enquiry();

create function tell_of_handler() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform tell_kelbo_side('handler', new.id, 'provider', jsonb_build_object('readerUid', new.assignee_id));
  return null;
end
$$;

create trigger tell_of_handler after update on kelbo_enquiries
  for each row when (new.assignee_id is distinct from old.assignee_id and new.assignee_id is not null)
  execute function tell_of_handler();

create function tell_of_response() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform set_config('news.actor', new.user_id::text, true);
  perform tell_kelbo_side('response', new.enquiry_id, 'buyer');
  return null;
end
$$;

create trigger tell_of_response after insert on kelbo_responses
  for each row execute function tell_of_response();

create function tell_of_quotation() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  if tg_op = 'INSERT' then
    perform tell_kelbo_side('quotation', new.enquiry_id, 'buyer');
  elsif new.status in ('accepted', 'declined') and old.status <> new.status then
    perform tell_kelbo_side('quotation_' || new.status, new.enquiry_id, 'provider');
  end if;
  return null;
end
$$;

create trigger tell_of_quotation after insert or update on kelbo_quotations
  for each row execute function tell_of_quotation();

create function tell_of_offer() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  if tg_op = 'INSERT' then
    perform tell_kelbo_side(
      case new.status when 'countered' then 'counteroffer' else 'offer' end, new.enquiry_id,
      other_kelbo_side(new.side)
    );
  elsif new.status in ('accepted', 'rejected') and old.status <> new.status then
    perform tell_kelbo_side('offer_' || new.status, new.enquiry_id, new.side);
  elsif new.status = 'withdrawn' and old.status <> new.status then
    perform tell_kelbo_side('offer_withdrawn', new.enquiry_id, other_kelbo_side(new.side));
  end if;
  return null;
end
$$;

create trigger tell_of_offer after insert or update on kelbo_offers
  for each row execute function tell_of_offer();

-- The first signature waits for the other one. The witness whom both sides want hears of it once.
create function tell_of_signature() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  enquiry uuid := (
    select enquiry_id from kelbo_agreements
    where (id, version) = (new.agreement_id, new.agreement_version)
  );
  other kelbo_agreement_sides;
begin
  select * into other from kelbo_agreement_sides
  where (agreement_id, agreement_version) = (new.agreement_id, new.agreement_version) and side <> new.side;
  if new.signed_at is not null and old.signed_at is null and other.signed_at is null then
    perform tell_kelbo_side('signature', enquiry, other.side);
  end if;
  if new.witness_id is distinct from old.witness_id and new.witness_id = other.witness_id then
    perform tell_kelbo_side('witness', enquiry, 'witness', jsonb_build_object('readerUid', new.witness_id));
  end if;
  return null;
end
$$;

create trigger tell_of_signature after update on kelbo_agreement_sides
  for each row execute function tell_of_signature();

-- Nobody signs while the office looks into a contract, so both sides wait for what it decides.
create function tell_of_review() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform tell_kelbo_side(
    'review_' || new.review_status, new.enquiry_id, side,
    jsonb_build_object('reason', as_sentence(new.decision_reason))
  )
  from unnest('{buyer, provider}'::text[]) side;
  return null;
end
$$;

create trigger tell_of_review after update on kelbo_agreements
  for each row when (
    new.review_status is distinct from old.review_status
    and new.review_status in ('approved', 'held', 'rejected')
  ) execute function tell_of_review();

create function tell_of_witness() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform tell_kelbo_side(
    'witnessed', new.enquiry_id, side, jsonb_build_object('witnessName', new.witness_name)
  )
  from unnest('{buyer, provider}'::text[]) side;
  return null;
end
$$;

create trigger tell_of_witness after update on kelbo_agreements
  for each row when (new.witnessed_at is not null and old.witnessed_at is null)
  execute function tell_of_witness();
