-- One version of an agreement, as `kelbo_deals` has the newest.
create function kelbo_agreement_as_read(agreement kelbo_agreements) returns jsonb
language sql stable as $$
  select jsonb_build_object(
    'id', agreement.id, 'version', agreement.version, 'contentHash', agreement.content_hash,
    'offerVersion', agreement.offer_version, 'reviewStatus', coalesce(agreement.review_status, ''),
    'decisionReason', agreement.decision_reason, 'isFeeReady', agreement.is_fee_ready,
    'witnessedAt', agreement.witnessed_at, 'witnessName', agreement.witness_name,
    'finalizedAt', agreement.finalized_at, 'ledmorId', agreement.ledmor_id,
    'packageHash', agreement.package_hash,
    'sides', (
      select jsonb_object_agg(side, jsonb_build_object(
        'approvedAt', approved_at, 'signedAt', signed_at, 'signerName', signer_name,
        'witnessId', side.witness_id, 'witnessName', coalesce(display_name, '')
      ))
      from kelbo_agreement_sides side left join ov_users witness on witness.id = side.witness_id
      where agreement_id = agreement.id and agreement_version = agreement.version
    )
  )
$$;

-- The sides whose turn it is in each case.
create view kelbo_turns as
select enquiry.id as enquiry_id, sender, to_business_id, department_id,
  case
    when offer.status in ('offered', 'countered') and offer.expires_at > statement_timestamp()
      then array[case offer.side when 'buyer' then 'provider' else 'buyer' end]
    -- Either drafts the contract.
    when offer.status = 'accepted' then array['buyer', 'provider']
    when offer.status = 'converted' then case
      when finalized_at is not null or review_status in ('pending', 'held') then '{}'
      when review_status = 'rejected' then array['buyer', 'provider']
      else coalesce(
        unsigned, without_witness,
        case when witnesses > 1 or witnessed_at is not null then array['buyer', 'provider'] end, '{}'
      )
    end
    when quotation.status = 'issued' then array[
      case when (quotation.terms ->> 'expiresAt')::timestamptz > statement_timestamp()
        then 'buyer' else 'provider' end
    ]
    -- The first offer begins the contract.
    when quotation.status = 'accepted' then array['provider']
    when quotation.status is null and enquiry.status <> 'responded' then array['provider']
    else '{}'
  end as sides
from kelbo_enquiries enquiry
left join lateral (
  select * from kelbo_quotations where enquiry_id = enquiry.id order by version desc limit 1
) quotation on true
left join lateral (
  select * from kelbo_offers where enquiry_id = enquiry.id order by version desc limit 1
) offer on true
left join lateral (
  select * from kelbo_agreements where enquiry_id = enquiry.id order by version desc limit 1
) agreement on true
left join lateral (
  select array_agg(side) filter (where signed_at is null) as unsigned,
    array_agg(side) filter (where side.witness_id is null) as without_witness,
    count(distinct side.witness_id) as witnesses
  from kelbo_agreement_sides side
  where agreement_id = agreement.id and agreement_version = agreement.version
) signatures on true;

-- Only the server asks it, also within its transactions.
revoke all on kelbo_turns from anon, authenticated;
grant select on kelbo_turns to service_role;

-- All that has come of an enquiry, with the newest version of everything first.
create view kelbo_deals as
select enquiry.id as "caseId", subject, sender as buyer, 'business:' || to_business_id as provider,
  department_id as "departmentId", enquiry.created_at as "createdAt",
  jsonb_build_object(
    'buyer', kelbo_name_of(sender), 'provider', kelbo_name_of('business:' || to_business_id)
  ) as names,
  jsonb_build_object(
    'buyer', kelbo_end_of(sender), 'provider', kelbo_end_of('business:' || to_business_id)
  ) as ends,
  coalesce(finance_currency, '') as currency,
  coalesce(draft.revision, 0) as revision, draft.terms as draft,
  (
    select coalesce(jsonb_agg(jsonb_build_object(
      'version', version, 'status', status, 'terms', terms, 'expiresAt', terms ->> 'expiresAt',
      'decidedAt', decided_at
    ) order by version desc), '[]')
    from kelbo_quotations where enquiry_id = enquiry.id
  ) as quotations,
  (
    select coalesce(jsonb_agg(jsonb_build_object(
      'version', version, 'side', side, 'quoteVersion', quote_version, 'terms', terms,
      'expiresAt', expires_at, 'decidedAt', decided_at,
      'status', case
        when status in ('offered', 'countered') and expires_at <= statement_timestamp() then 'expired'
        else status
      end
    ) order by version desc), '[]')
    from kelbo_offers where enquiry_id = enquiry.id
  ) as offers,
  (
    select kelbo_agreement_as_read(agreement)
    from kelbo_agreements agreement where enquiry_id = enquiry.id order by version desc limit 1
  ) as agreement,
  (select to_jsonb(sides) from kelbo_turns where enquiry_id = enquiry.id) as turns
from kelbo_enquiries enquiry
join kelbo_businesses business on business.id = to_business_id
left join kelbo_quotation_drafts draft on draft.enquiry_id = enquiry.id;

-- Only the server asks it, also within its transactions.
grant select on kelbo_deals to service_role;

-- Contracts that somebody has signed for a business for which they act no more, perhaps as it is closed:
-- the last version that they have signed.
create view kelbo_kept_contracts as
select distinct on (signer_id, enquiry.id, side)
  signer_id as person, enquiry.id as "caseId", signed.party,
  kelbo_agreement_as_read(agreement) as signed
from kelbo_agreement_sides side
join kelbo_agreements agreement on (agreement.id, version) = (agreement_id, agreement_version)
join kelbo_enquiries enquiry on enquiry.id = enquiry_id
cross join lateral (
  select case side when 'buyer' then sender else 'business:' || to_business_id end as party
) signed
where signed_at is not null and signed.party like 'business:%' and not exists (
  select from kelbo_mandates where user_id = signer_id and 'business:' || business_id = signed.party
)
order by signer_id, enquiry.id, side, version desc;

-- Only the server asks it.
revoke all on kelbo_kept_contracts from anon, authenticated;

-- A person, and the businesses that they own.
create function kelbo_parties_of(person uuid) returns text[]
language sql stable as $$
  select array['personal:' || person, 'professional:' || person]
    || array(select 'business:' || id from kelbo_businesses where owner_user_id = person)
$$;

create function kelbo_owner_of(party text) returns uuid
language sql stable as $$
  select case when party like 'business:%'
    then (select owner_user_id from kelbo_businesses where id = as_uuid(split_part(party, ':', 2)))
    else as_uuid(split_part(party, ':', 2))
  end
$$;

-- Whether the person is the party, or may act for it in anything.
create function kelbo_belongs_to(person uuid, party text) returns boolean
language sql stable as $$
  select party = any (kelbo_parties_of(person))
    or exists (
      select from kelbo_representatives
      where 'business:' || business_id = party and user_id = person and status = 'active'
    )
$$;

-- In how many cases it is a party's turn, as one of its people sees them. Closed ones wait for nobody.
create function kelbo_waiting_cases(party text, representative uuid) returns integer
language sql stable as $$
  select count(*)::integer from kelbo_turns
  where (sender = party or to_business_id = as_uuid(split_part(party, ':', 2)))
    and (
      sender = party and 'buyer' = any (sides)
      or 'business:' || to_business_id = party and 'provider' = any (sides)
        and kelbo_is_in_queue(representative, department_id)
    )
    and num_nonnulls(kelbo_end_of(sender), kelbo_end_of('business:' || to_business_id)) = 0
$$;
