-- Who may act for which business, and what they may do for it. Only for approved businesses.
create view kelbo_mandates as
select business.id as business_id, coalesce(nullif(trading_name, ''), legal_name) as name, mandate.*
from kelbo_businesses business
cross join lateral (
  select owner_user_id as user_id, true as is_owner, null::uuid as representative_id,
    array['enquiry.submit', 'enquiry.respond', 'relationship.manage', 'offer.negotiate'] as actions
  where owner_user_id is not null
  union all
  select user_id, false, id, actions from kelbo_representatives
  where business_id = business.id and status = 'active'
    and user_id is distinct from owner_user_id
) mandate
where verification_level in ('business-verified', 'enhanced-verified')
  and coalesce(decision, '') not in ('suspended', 'revoked');

-- Only the server asks it.
revoke all on kelbo_mandates from anon, authenticated;
grant select on kelbo_mandates to service_role;
