-- People don't keep Kelbo open, so one side gets a push about what the other one has done. Who stands on both
-- sides hears nothing of their own steps.
create function tell_kelbo_side(enquiry uuid, side text, actor uuid, title text, news text) returns void
language plpgsql as $$
declare
  reader uuid;
begin
  select case
    when side = 'provider' then kelbo_owner_of('business:' || to_business_id)
    -- Whoever has asked for a business, as long as they act for it.
    when kelbo_belongs_to(from_user_id, sender) then from_user_id
    else kelbo_owner_of(sender)
  end into reader
  from kelbo_enquiries where id = enquiry;
  if reader <> actor then
    perform tell_decision(reader, title, news, 'kelbo');
  end if;
end
$$;

create function tell_of_enquiry() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform tell_kelbo_side(
    new.id, 'provider', new.from_user_id, 'New Enquiry',
    format(
      '%s has written to %s. Kelbo has the enquiry under Clients & Relations.',
      kelbo_name_of(new.sender), kelbo_name_of('business:' || new.to_business_id)
    )
  );
  return null;
end
$$;

create trigger tell_of_enquiry after insert on kelbo_enquiries
  for each row execute function tell_of_enquiry();

create function tell_of_response() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform tell_kelbo_side(
    new.enquiry_id, 'buyer', new.user_id, 'Enquiry Answered',
    format(
      '%s has answered. Kelbo has the answer under Clients & Relations.',
      kelbo_name_of('business:' || to_business_id)
    )
  )
  from kelbo_enquiries where id = new.enquiry_id;
  return null;
end
$$;

create trigger tell_of_response after insert on kelbo_responses
  for each row execute function tell_of_response();
