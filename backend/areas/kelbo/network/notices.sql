-- People don't keep Kelbo open, so the owner of a business hears of each enquiry, and its sender of the answers.
create function tell_of_enquiry() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  business text := 'business:' || new.to_business_id;
  reader uuid := kelbo_owner_of(business);
begin
  if reader is not null then
    perform tell_decision(
      reader, 'New Enquiry',
      format(
        '%s has written to %s. Kelbo has the enquiry under Clients & Relations.',
        kelbo_name_of(new.sender), kelbo_name_of(business)
      ),
      'kelbo'
    );
  end if;
  return null;
end
$$;

create trigger tell_of_enquiry after insert on kelbo_enquiries
  for each row execute function tell_of_enquiry();

create function tell_of_response() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform tell_decision(
    from_user_id, 'Enquiry Answered',
    format(
      '%s has answered. Kelbo has the answer under Clients & Relations.',
      kelbo_name_of('business:' || to_business_id)
    ),
    'kelbo'
  )
  from kelbo_enquiries where id = new.enquiry_id and from_user_id is not null;
  return null;
end
$$;

create trigger tell_of_response after insert on kelbo_responses
  for each row execute function tell_of_response();
