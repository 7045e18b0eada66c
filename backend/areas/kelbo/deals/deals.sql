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
    select jsonb_build_object(
      'id', id, 'version', version, 'contentHash', content_hash, 'offerVersion', offer_version,
      'reviewStatus', coalesce(review_status, ''), 'decisionReason', decision_reason,
      'isFeeReady', is_fee_ready, 'witnessedAt', witnessed_at, 'witnessName', witness_name,
      'finalizedAt', finalized_at, 'ledmorId', ledmor_id, 'packageHash', package_hash,
      'sides', (
        select jsonb_object_agg(side, jsonb_build_object(
          'approvedAt', approved_at, 'signedAt', signed_at, 'signerName', signer_name,
          'witnessId', side.witness_id
        ))
        from kelbo_agreement_sides side
        where agreement_id = agreement.id and agreement_version = agreement.version
      )
    )
    from kelbo_agreements agreement where enquiry_id = enquiry.id order by version desc limit 1
  ) as agreement
from kelbo_enquiries enquiry
join kelbo_businesses business on business.id = to_business_id
left join kelbo_quotation_drafts draft on draft.enquiry_id = enquiry.id;

-- Only the server asks it, also within its transactions.
grant select on kelbo_deals to service_role;

-- Contracts that somebody has signed for a business for which they act no more, perhaps as it is closed.
create view kelbo_kept_contracts as
select signer_id as person, enquiry.id as "caseId", signed.party
from kelbo_agreement_sides side
join kelbo_agreements agreement on (agreement.id, version) = (agreement_id, agreement_version)
join kelbo_enquiries enquiry on enquiry.id = enquiry_id
cross join lateral (
  select case side when 'buyer' then sender else 'business:' || to_business_id end as party
) signed
where signed_at is not null and signed.party like 'business:%' and not exists (
  select from kelbo_mandates where user_id = signer_id and 'business:' || business_id = signed.party
);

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

-- How many cases wait for a business, as one of its people sees them: enquiries without an answer or a
-- quotation, and offers and signatures of buyers.
create function kelbo_waiting_cases(business uuid, representative uuid) returns integer
language sql stable as $$
  select count(*)::integer from (
    select id, department_id from kelbo_enquiries
    where to_business_id = business and status <> 'responded'
      and not exists (select from kelbo_quotations where enquiry_id = kelbo_enquiries.id)
    union
    select enquiry.id, department_id from kelbo_offers
    join kelbo_enquiries enquiry on enquiry.id = enquiry_id
    where to_business_id = business and side = 'buyer' and kelbo_offers.status in ('offered', 'countered')
      and expires_at > now()
    union
    select enquiry.id, department_id from kelbo_enquiries enquiry
    join lateral (
      select * from kelbo_agreements where enquiry_id = enquiry.id order by version desc limit 1
    ) newest on coalesce(review_status, 'approved') = 'approved'
    join kelbo_agreement_sides buyer
      on buyer.agreement_id = newest.id and buyer.agreement_version = version
        and buyer.side = 'buyer' and buyer.signed_at is not null
    join kelbo_agreement_sides provider
      on provider.agreement_id = newest.id and provider.agreement_version = version
        and provider.side = 'provider' and provider.signed_at is null
    where to_business_id = business
  ) waiting
  where kelbo_is_in_queue(representative, department_id)
$$;
