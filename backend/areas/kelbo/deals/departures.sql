create function kelbo_is_agreed(enquiry uuid) returns boolean
language sql stable as $$
  select exists (
    select from kelbo_quotations where enquiry_id = enquiry and status = 'accepted'
  ) or exists (
    select from kelbo_offers where enquiry_id = enquiry and status in ('accepted', 'converted')
  )
$$;

-- What two sides have agreed on stays for the other one when an account is deleted, with the names that
-- the contract states. All else of the person, and of their businesses, goes.
create function leave_kelbo() returns trigger
language plpgsql security definer set search_path = public as $$
declare
  own_businesses uuid[] := array(select id from kelbo_businesses where owner_user_id = old.id);
  parties text[] := array['personal:' || old.id, 'professional:' || old.id]
    || array(select 'business:' || id from unnest(own_businesses) id);
begin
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
