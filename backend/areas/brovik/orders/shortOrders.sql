-- Orders for a phone that has none of them yet. Of those that are over, it gets what lists and reports show,
-- and what films go by. Most of an order is its history, its measurements and its frozen policies: those come
-- when it is opened.
create function brovik_list_orders(p_ids text[]) returns setof jsonb
language sql stable as $$
  select case when job.status in ('delivered', 'cancelled')
    then jsonb_strip_nulls(
      to_jsonb(job) - '{
        timeline, notifications, measurements, style_references, style_reference_snapshot,
        garment_snapshot, items, receipt_fallback_proof
      }'::text[]
      || jsonb_build_object(
        'is_short', true,
        'policy_snapshot', jsonb_build_object('disputeReturn', pick(
          job.policy_snapshot -> 'disputeReturn', '{policyVersion, evidenceRequirements}'
        )),
        'payload', job.payload - '{proposalHistory, productionNotes, assignmentHistory}'::text[]
      )
    )
    else to_jsonb(job)
  end
  from brovik_orders job where id = any (p_ids)
$$;
