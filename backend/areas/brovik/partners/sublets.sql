create policy "both businesses read sublets" on brovik_sublets
  for select using ((select caller_uid()) in (origin_business_uid, receiving_business_uid));
create policy "both move them on" on brovik_sublets
  for update using ((select caller_uid()) in (origin_business_uid, receiving_business_uid));

create policy "who reads the sublet reads its progress" on brovik_sublet_progress
  for select using (sublet_id in (select id from brovik_sublets));
create policy "the receiving business reports it" on brovik_sublet_progress
  for insert with check (
    author_business_uid = (select caller_uid())
    and sublet_id in (
      select id from brovik_sublets where receiving_business_uid = (select caller_uid())
    )
  );

create policy "both businesses read what happened" on brovik_sublet_audit_events
  for select using ((select caller_uid()) in (party_a_uid, party_b_uid));

create policy "businesses read their notices" on brovik_sublet_notifications
  for select using (recipient_business_uid = (select caller_uid()));

-- Phones change nothing but the status, one step at a time and each side its own steps.
create function moved_sublet(stored brovik_sublets, next_status text) returns brovik_sublets
language plpgsql stable as $$
declare
  actor text;
begin
  if next_status = stored.status then
    return stored;
  end if;
  select step.actor into actor
  from (values
    ('accepted', 'awaiting_handover', stored.origin_business_uid),
    ('awaiting_handover', 'materials_received', stored.receiving_business_uid),
    ('materials_received', 'in_progress', stored.receiving_business_uid),
    ('in_progress', 'ready_for_return', stored.receiving_business_uid),
    ('ready_for_return', 'returned', stored.receiving_business_uid),
    ('returned', 'approved', stored.origin_business_uid),
    ('approved', 'completed', stored.origin_business_uid)
  ) step (status, next_status, actor)
  where step.status = stored.status and step.next_status = moved_sublet.next_status;
  if actor is null then
    raise exception 'Sublet cannot move from % to %.', stored.status, next_status
      using errcode = 'PT409';
  end if;
  if actor <> caller_uid() then
    raise exception 'Only the % T/B can perform this Sublet step.',
      case actor when stored.origin_business_uid then 'originating' else 'receiving' end;
  end if;
  return jsonb_populate_record(stored, jsonb_build_object(
    'status', next_status,
    next_status || '_at', now(),
    'last_status_changed_by_uid', caller_uid(),
    'updated_at', now()
  ));
end
$$;

create function guard_sublet() returns trigger
language plpgsql as $$
begin
  return case when is_written_by_phone() then moved_sublet(old, new.status) else new end;
end
$$;

create trigger guard_sublet before update on brovik_sublets
  for each row execute function guard_sublet();
