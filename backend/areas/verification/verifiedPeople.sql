-- Whether the person has a verified identity or temporary access. By default this is true for everyone,
-- so that the app can be tried without a verification. The development page can change that.
create function is_verified(person uuid) returns boolean
language sql stable security definer set search_path = public as $$
  select not exists (select from ov_unverified_users where user_id = person)
    or exists (
      select from ov_verification_cases
      where user_id = person
        and (status in ('verified_standard', 'verified_enhanced') or access_ends_at > now())
    )
$$;

revoke execute on function is_verified from public;
