-- Puts something on a person's list of what to look at.
create function tell_side(recipient text, event text, title text, message text, about uuid)
returns void
language sql as $$
  insert into brovik_action_events (
    recipient_uid, event_type, title, message, priority, transaction_type, transaction_id,
    customer_care_ticket_id, case_reference, deep_link_target
  )
  select recipient, event, tell_side.title, tell_side.message, 'high', transaction_type, transaction_id,
    id, case_reference, 'brovik_dispute_case'
  from brovik_dispute_cases where id = about
$$;

create function brovik_list_action_center_events(p_limit integer) returns jsonb
language sql stable security definer set search_path = public as $$
  select coalesce(jsonb_agg(
    to_jsonb(event) || jsonb_build_object('is_for_client', report.customer_uid = caller_uid())
    order by event.created_at desc
  ), '[]')
  from (
    select * from brovik_action_events
    where recipient_uid = caller_uid() and actioned_at is null
    order by created_at desc limit greatest(p_limit, 1)
  ) event
  left join brovik_dispute_cases report on report.id = event.customer_care_ticket_id
$$;

create function brovik_mark_action_center_event(p_event_id uuid, p_actioned boolean) returns jsonb
language sql security definer set search_path = public as $$
  update brovik_action_events
  set read_at = coalesce(read_at, now()), actioned_at = case when p_actioned then now() else actioned_at end
  where id = p_event_id and recipient_uid = caller_uid()
  returning to_jsonb(brovik_action_events)
$$;
