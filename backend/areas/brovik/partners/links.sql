create policy "both businesses read their link" on brovik_b2b_relationships
  for select using ((select caller_uid()) in (business_a_uid, business_b_uid));
create policy "either asks for it" on brovik_b2b_relationships
  for insert with check ((select caller_uid()) in (business_a_uid, business_b_uid));
create policy "both move it on" on brovik_b2b_relationships
  for update using ((select caller_uid()) in (business_a_uid, business_b_uid));

grant insert (recipient_uid, status), update (status) on brovik_b2b_relationships to anon;

create function new_link(written brovik_b2b_relationships) returns brovik_b2b_relationships
language plpgsql stable as $$
declare
  other text := written.recipient_uid;
  link brovik_b2b_relationships;
begin
  if shop_id_of(other) is null or shop_id_of(caller_uid()) is null then
    raise exception 'Both need a Business Profile to become partners.';
  end if;
  perform require_reach(other);
  link.business_a_uid := least(caller_uid() collate "C", other);
  link.business_b_uid := greatest(caller_uid() collate "C", other);
  link.id := concat_ws('-', 'B2B', link.business_a_uid, link.business_b_uid);
  link.business_a_shop_id := shop_id_of(link.business_a_uid);
  link.business_b_shop_id := shop_id_of(link.business_b_uid);
  link.initiator_uid := caller_uid();
  link.recipient_uid := other;
  link.status := 'pending';
  link.requested_at := now();
  link.last_status_changed_by_uid := caller_uid();
  link.created_at := now();
  link.updated_at := now();
  return link;
end
$$;

create function moved_link(stored brovik_b2b_relationships, next_status text)
returns brovik_b2b_relationships
language plpgsql stable as $$
begin
  -- Who asks for what they were asked for agrees to it.
  if next_status = 'pending' and stored.status = 'pending' and caller_uid() = stored.recipient_uid then
    next_status := 'active';
  end if;
  -- A second handshake finds the first one.
  if next_status = stored.status or next_status = 'pending' and stored.status = 'active' then
    return stored;
  end if;
  if next_status = 'pending' then
    raise exception 'This B2B relationship is %. A new handshake cannot overwrite its existing history.',
      stored.status;
  end if;
  if (stored.status, next_status) not in (
    ('pending', 'active'), ('pending', 'declined'),
    ('active', 'suspended'), ('active', 'ended'), ('suspended', 'ended')
  ) then
    raise exception 'Relationship changed. Refresh and try again.' using errcode = 'PT409';
  end if;
  if stored.status = 'pending' and caller_uid() <> stored.recipient_uid then
    raise exception 'Only the receiving T/B can % this B2B handshake.',
      case next_status when 'active' then 'accept' else 'decline' end;
  end if;
  if next_status = 'active' then
    perform require_reach(stored.initiator_uid);
  end if;
  stored.status := next_status;
  stored.last_status_changed_by_uid := caller_uid();
  stored.updated_at := now();
  case next_status
    when 'active' then
      stored.accepted_at := now();
      stored.accepted_by_uid := caller_uid();
    when 'declined' then
      stored.declined_at := now();
      stored.declined_by_uid := caller_uid();
    when 'suspended' then
      stored.suspended_at := now();
    else
      stored.ended_at := now();
  end case;
  return stored;
end
$$;

create function guard_link() returns trigger
language plpgsql as $$
begin
  return case tg_op when 'UPDATE' then moved_link(old, new.status) else new_link(new) end;
end
$$;

create trigger guard_link before insert or update on brovik_b2b_relationships
  for each row when (is_written_by_phone()) execute function guard_link();
