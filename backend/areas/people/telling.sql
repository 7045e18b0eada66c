create function tell_of_contact_request() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform tell(
    'contact_request' || case new.request_type when 'resync_request' then '/again' else '' end,
    jsonb_build_object('readerUid', new.to_uid, 'fromUid', new.from_uid, 'fromName', new.from_name)
  );
  return null;
end
$$;

create trigger tell_of_contact_request after insert on ov_contact_requests
  for each row execute function tell_of_contact_request();

-- The phone adds the new contact from it.
create function tell_of_acceptance() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform tell('contact_request_accepted', jsonb_build_object(
    'readerUid', new.user_id,
    'acceptedByUid', id,
    'acceptedByName', display_name,
    'acceptedByPhone', phone,
    'acceptedByAvatar', coalesce(photo_url, '')
  ))
  from ov_users where id = new.accepted_by;
  return null;
end
$$;

create trigger tell_of_acceptance after insert on ov_contact_acceptances
  for each row execute function tell_of_acceptance();

create function tell_of_relationship() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  state text := new.payload ->> 'relationshipState';
begin
  if state in ('disconnected', 'terminated') and not has_blocked(new.user_id, new.actor_user_id) then
    perform tell('relationship_' || state, jsonb_build_object(
      'readerUid', new.user_id,
      'fromUid', new.actor_user_id,
      'fromName', display_name_of(new.actor_user_id),
      'relationshipId', new.relationship_id
    ));
  end if;
  return null;
end
$$;

-- Whoever has ended it knows, on whichever phone.
create trigger tell_of_relationship after insert on ov_relationship_events
  for each row when (new.user_id <> new.actor_user_id) execute function tell_of_relationship();
