-- Nobody has to begin with a part of an order that has arrived, or that nobody waits for.
create function close_offers() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  update brovik_sublet_offers set status = 'cancelled', updated_at = now()
  where parent_order_id = old.id and status in ('offered', 'negotiating');
  return null;
end
$$;

create trigger close_offers after update on brovik_orders
  for each row when (new.status in ('delivered', 'cancelled') and new.status <> old.status)
  execute function close_offers();
create trigger close_offers_of_deleted after delete on brovik_orders
  for each row execute function close_offers();

-- What no partner has in hand yet ends with its order. The rest has to come back, so the two go on with it,
-- and the partner hears that nobody waits for the garment.
create function end_partners_work() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  perform cancel_sublet(id) from brovik_sublets
  where parent_order_id = old.id and status in ('accepted', 'awaiting_handover');
  update brovik_sublets set parent_cancelled_at = now(), updated_at = now()
  where parent_order_id = old.id and status not in ('approved', 'completed', 'cancelled')
    and parent_cancelled_at is null;
  return null;
end
$$;

create trigger end_partners_work after update on brovik_orders
  for each row when (new.status = 'cancelled' and old.status <> 'cancelled')
  execute function end_partners_work();
create trigger end_partners_work_of_deleted after delete on brovik_orders
  for each row execute function end_partners_work();

create function resume_partners_work() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  update brovik_sublets set parent_cancelled_at = null, updated_at = now()
  where parent_order_id = new.id and parent_cancelled_at is not null;
  return null;
end
$$;

create trigger resume_partners_work after update on brovik_orders
  for each row when (old.status = 'cancelled' and new.status <> 'cancelled')
  execute function resume_partners_work();
