create function tell_of_card_request() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform tell('business_card_request', jsonb_build_object(
    'readerUid', new.recipient_id,
    'requestId', new.id,
    'fromName', display_name_of(new.requester_id)
  ));
  return null;
end
$$;

create trigger tell_of_card_request after insert on bcg_card_requests
  for each row execute function tell_of_card_request();

-- Asked for or not.
create function tell_of_given_card() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform tell('business_card_received', jsonb_build_object(
    'readerUid', new.grantee_id,
    'contactUid', owner_id,
    'fromName', display_name_of(owner_id)
  ))
  from bcg_cards where id = new.card_id;
  return null;
end
$$;

create trigger tell_of_given_card after insert on bcg_card_grants
  for each row execute function tell_of_given_card();
