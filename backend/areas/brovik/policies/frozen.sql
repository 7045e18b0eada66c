-- The tax and the version of the charges that an order is made under, if the office has ever set them: phones
-- may have former ones. Instead of others, today's count.
create function known_rates(snapshot jsonb) returns jsonb
language sql stable security definer set search_path = public as $$
  select jsonb_build_object(
    'vatPercent', coalesce(
      -- An order without tax has 0.
      (select percent from (select 0 as percent union select percent from brovik_taxes) known
        where percent = as_number(snapshot ->> 'vatPercent')),
      (select as_number("vatPercent") from orvanta_global_settings where id = 'finance')
    ),
    'policyVersion', coalesce(
      (select policy_version from (
        select policy_version from brovik_policies where id = 'default'
        union select policy_version from brovik_former_policies
      ) known where policy_version = as_number(snapshot ->> 'policyVersion')),
      (select policy_version from brovik_policies where id = 'default')
    )
  )
$$;

-- The rules for disputes and returns as they are today, for a transaction to keep. The times are
-- filled in when the buyer confirms the receipt.
create function frozen_dispute_policy(transaction_type text) returns jsonb
language sql stable security definer set search_path = public as $$
  select jsonb_build_object(
    'disputeReturnPolicy', rules || jsonb_build_object('policyVersion', policy_version),
    'disputeReturn', jsonb_build_object(
      'policyVersion', policy_version,
      'transactionType', transaction_type,
      'applicableDisputePeriodHours', rules -> 'windows' -> (transaction_type || 'IssueReportingHours'),
      'applicableReturnPeriodHours',
      case transaction_type when 'market' then rules -> 'windows' -> 'marketReturnHours' end,
      'receiptTimestamp', null,
      'disputeEligibilityExpiryTimestamp', null,
      'returnEligibilityExpiryTimestamp', null,
      'eligibilityExpiryTimestamp', null,
      'evidenceRequirements', rules -> 'evidence',
      'receiptFallbackPolicy', rules -> 'receiptFallback',
      'refundPolicyValues', rules -> 'financial',
      'operationalDeadlines', rules -> 'windows',
      'source', 'brovik_policies/default',
      'snapshottedAt', to_char(now() at time zone 'UTC', 'YYYY-MM-DD"T"HH24:MI:SS.MS"Z"')
    )
  )
  from (
    select dispute_return_policy as rules, policy_version from brovik_policies where id = 'default'
  ) policy
$$;
