-- What the bank has confirmed needs nobody, unless it is held.
create function needs_decision(profile wallet_verification_profiles) returns boolean
language sql immutable as $$
  select case
    when profile."commandCenterStatus" in ('held', 'more_info_requested') then true
    when profile."commandCenterStatus" = 'approved' or profile."personalAccountVerified" then false
    else profile."commandCenterStatus" is distinct from 'rejected'
      or profile."latestAccountId" is distinct from profile."decidedAccountId"
  end
$$;

create function require_verification_staff() returns void
language plpgsql stable as $$
begin
  if not has_staff_role('super_admin', 'verification_admin') then
    raise exception 'Your role does not allow this.' using errcode = '42501';
  end if;
end
$$;

-- Whoever has waited longest comes first. Of those that need nobody, the newest.
create function console_list_verifications() returns setof jsonb
language plpgsql stable security definer set search_path = public as $$
begin
  perform require_verification_staff();
  return query
  with judged as (
    select profile, id, "latestAccountId", coalesce("updatedAt", updated_at) as changed_at,
      needs_decision(profile) as waits
    from wallet_verification_profiles profile
  )
  select to_jsonb(profile) || jsonb_build_object(
    'needsDecision', waits,
    -- With which the bank's answer was compared.
    'ownerName', (select name from cofra_owners where user_id = shown.id),
    'latestAccountEnd', (select right(number, 4) from cofra_bank_accounts where id = "latestAccountId"),
    'businessAccountVerified', exists (
      select from kelbo_businesses where owner_user_id = shown.id and decision = 'approved'
    )
  )
  from (
    (select * from judged where waits order by changed_at limit 500)
    union all
    (select * from judged where not waits order by changed_at desc limit 50)
  ) shown
  order by not waits, case when waits then changed_at end, changed_at desc;
end
$$;

create function console_count_verifications() returns table (id text, count bigint)
language plpgsql stable security definer set search_path = public as $$
begin
  perform require_verification_staff();
  return query
  select figure.id, figure.count
  from (
    select count(*) as total,
      count(*) filter (where "personalAccountVerified") as personal,
      count(*) filter (where "commandCenterStatus" = 'approved') as approved,
      count(*) filter (where "commandCenterStatus" = 'held') as held,
      count(*) filter (where "commandCenterStatus" = 'rejected') as rejected
    from wallet_verification_profiles
  ) profiles, lateral (values
    ('total', total), ('personal', personal),
    -- The samples have no owner.
    ('business', (
      select count(*) from kelbo_businesses where decision = 'approved' and owner_user_id is not null
    )),
    ('approved', approved), ('held', held), ('rejected', rejected)
  ) figure (id, count);
end
$$;
