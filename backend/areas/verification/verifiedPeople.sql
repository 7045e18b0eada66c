-- Whether the person's identity was verified, or counts as such for some days.
create function has_verified_identity(person uuid) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (
    select from ov_verification_cases
    where user_id = person
      and (status in ('verified_standard', 'verified_enhanced') or access_ends_at > now())
  )
$$;

revoke execute on function has_verified_identity from public;
