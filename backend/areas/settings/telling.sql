create function tell_of_official_message() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform tell('staff_invitation', jsonb_build_object(
    'readerUid', new.user_id, 'inAppMessageId', new.id, 'title', new.title, 'message', new.body
  ));
  return null;
end
$$;

create trigger tell_of_official_message after insert on official_messages
  for each row execute function tell_of_official_message();
