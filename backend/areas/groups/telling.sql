create function tell_of_invitation() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform tell('group_invitation', jsonb_build_object(
    'readerUid', new.invited_user_id,
    'invitationId', new.id,
    'senderName', display_name_of(new.inviter_user_id)
  ));
  return null;
end
$$;

create trigger tell_of_invitation after insert on ov_group_invitations
  for each row when (new.status = 'pending') execute function tell_of_invitation();
