-- Does what an event says, once: when it is sent again, its first answer was lost.
create function apply_stock_event(owner text, material text, event text, action text, data jsonb)
returns brovik_inventory
language plpgsql as $$
declare
  now_ms bigint := floor(extract(epoch from clock_timestamp()) * 1000);
  amount numeric := coalesce(as_number(data ->> 'qty'), 0);
  item brovik_inventory;
  job brovik_orders;
begin
  insert into brovik_inventory_events values (owner, event, material, action, data)
  on conflict do nothing;
  if not found then
    select * into strict item from brovik_inventory where owner_uid = owner and id = material;
    return item;
  end if;
  if action = 'create' then
    insert into brovik_inventory (
      owner_uid, id, name, category, unit, qty, cost, reorder_level, created_at_ms, updated_at_ms
    ) values (
      owner, material, left(data ->> 'name', 200), left(data ->> 'category', 200),
      left(data ->> 'unit', 50), amount, coalesce(as_number(data ->> 'cost'), 0),
      coalesce(as_number(data ->> 'reorderLevel'), 0), now_ms, now_ms
    )
    on conflict do nothing returning * into item;
    if item.id is null then
      raise exception 'Stock operation conflicts with the current quantity or identifier. Refresh and try again.'
        using errcode = 'PT409';
    end if;
    return item;
  end if;
  select * into item from brovik_inventory
  where owner_uid = owner and id = material and archived_at_ms is null
  for update;
  if data ? 'orderId' then
    select * into job from brovik_orders where id = data ->> 'orderId' and business_uid = owner;
  end if;
  if item.id is null or data ? 'orderId' and job.id is null then
    raise exception 'Material or related order is unavailable.' using errcode = 'PT404';
  end if;
  if action <> 'archive' and amount <= 0 or action = 'use' and amount > item.qty then
    raise exception 'Stock operation conflicts with the current quantity or identifier. Refresh and try again.'
      using errcode = 'PT409';
  end if;
  if action = 'use' then
    item.qty := item.qty - amount;
    item.used_qty := item.used_qty + amount;
    item.usage_history := jsonb_build_object(
      'id', event, 'orderId', job.id, 'orderNo', coalesce(job.serial_no, ''),
      'clientName', coalesce(job.client_name, ''), 'qty', amount, 'unit', item.unit, 'createdAt', now_ms
    ) || item.usage_history;
  elsif action = 'restock' then
    item.qty := item.qty + amount;
  elsif action = 'archive' then
    item.archived_at_ms := now_ms;
  end if;
  update brovik_inventory
  set qty = item.qty, used_qty = item.used_qty, usage_history = item.usage_history,
    archived_at_ms = item.archived_at_ms, updated_at_ms = now_ms
  where owner_uid = owner and id = material
  returning * into item;
  return item;
end
$$;
