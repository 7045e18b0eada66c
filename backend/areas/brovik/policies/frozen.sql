-- The tax and the version of the charges that an order is made under: those that the phone has worked with, if they
-- have been in force within a week, and otherwise today's.
create function known_rates(snapshot jsonb) returns jsonb
language sql stable security definer set search_path = public as $$
  select jsonb_build_object(
    'vatPercent', coalesce(
      (select percent from brovik_taxes
        where percent = as_number(snapshot ->> 'vatPercent')
          and coalesce(replaced_at, now()) > now() - interval '1 week'),
      (select as_number("vatPercent") from orvanta_global_settings where id = 'finance')
    ),
    'policyVersion', coalesce(
      (select policy_version from brovik_former_policies
        where policy_version = as_number(snapshot ->> 'policyVersion') and replaced_at > now() - interval '1 week'),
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
