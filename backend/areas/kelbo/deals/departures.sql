create function kelbo_is_agreed(enquiry uuid) returns boolean
language sql stable as $$
  select exists (
    select from kelbo_quotations where enquiry_id = enquiry and status = 'accepted'
  ) or exists (
    select from kelbo_offers where enquiry_id = enquiry and status in ('accepted', 'converted')
  )
$$;

-- The deals of a person and of their businesses. The arrays are worked out once, not for each enquiry.
create function kelbo_deals_of(person uuid) returns setof kelbo_deals
language sql stable as $$
  select deal from kelbo_deals deal
  where "caseId" = any (array(
    select id from kelbo_enquiries
    where sender = any (array(select unnest(kelbo_parties_of(person))))
      or to_business_id = any (array(select id from kelbo_businesses where owner_user_id = person))
  ))
$$;

-- What a person, or a business of theirs, has agreed on and somebody has yet to sign.
create function kelbo_unsigned_contracts(person uuid) returns setof kelbo_deals
language sql stable as $$
  select deal from kelbo_deals_of(person) deal
  where kelbo_is_agreed("caseId")
    and num_nulls(agreement #>> '{sides,buyer,signedAt}', agreement #>> '{sides,provider,signedAt}') > 0
$$;

-- What a person, or a business of theirs, could still agree on today.
create function kelbo_open_bargains(person uuid) returns setof kelbo_deals
language sql stable as $$
  select deal from kelbo_deals_of(person) deal
  where not kelbo_is_agreed("caseId")
    and (
      exists (
        select from kelbo_quotations where enquiry_id = "caseId" and status = 'issued'
          and (terms ->> 'expiresAt')::timestamptz > now()
      )
      or exists (
        select from kelbo_offers where enquiry_id = "caseId" and status in ('offered', 'countered')
          and expires_at > now()
      )
    )
$$;

-- The other sides of what can't be signed or accepted any more get a push.
create function tell_of_ended_deals(person uuid) returns void
language sql as $$
  select tell_kelbo_side(
    case when kelbo_is_agreed("caseId") then 'never_signed' else 'never_agreed' end, "caseId",
    case when buyer = any (kelbo_parties_of(person)) then 'provider' else 'buyer' end,
    jsonb_build_object('subject', subject)
  )
  from (
    select * from kelbo_unsigned_contracts(person) union all select * from kelbo_open_bargains(person)
  ) deal
$$;

-- What two sides have agreed on stays for the other one when an account is deleted, with the names that
-- the contract states. All else of the person, and of their businesses, goes.
create function leave_kelbo() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  own_businesses uuid[] := array(select id from kelbo_businesses where owner_user_id = old.id);
  parties text[] := kelbo_parties_of(old.id);
begin
  perform tell_of_ended_deals(old.id);
  perform tell_around_parties(parties);
  delete from kelbo_enquiries
  where (sender = any (parties) or to_business_id = any (own_businesses)) and not kelbo_is_agreed(id);
  update kelbo_enquiries set message = 'The sender has deleted their account.'
  where sender = any (parties);
  -- Also what they have sent for the business of somebody else.
  update kelbo_enquiries set from_user_id = null where from_user_id = old.id;

  delete from kelbo_relationships
  where party = any (parties) or business_id = any (own_businesses);
  delete from kelbo_branches where business_id = any (own_businesses);
  delete from kelbo_passports where business_id = any (own_businesses);
  -- The others are deleted with the account.
  update kelbo_businesses
  set owner_user_id = null, verification_level = 'revoked', decision = 'revoked', decided_at = now(),
    description = '', registration_number = ''
  where id = any (own_businesses)
    and exists (select from kelbo_enquiries where to_business_id = kelbo_businesses.id);
  return old;
end
$$;

create trigger leave_kelbo before delete on ov_users
  for each row execute function leave_kelbo();
