-- Whoever hasn't answered yet can be reminded.
create function tell_of_attestation() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform tell('mirel_attestation_invitation', jsonb_build_object(
    'readerUid', new.verifier_id,
    'invitationId', new.id,
    'fromUid', user_id,
    'fromName', display_name_of(user_id)
  ))
  from ov_biography_claims where id = new.claim_id;
  return null;
end
$$;

create trigger tell_of_attestation after insert or update on ov_biography_invitations
  for each row when (new.decision is null) execute function tell_of_attestation();
