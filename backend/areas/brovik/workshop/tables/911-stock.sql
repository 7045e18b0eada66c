-- Materials in a shop, for all phones of its business. Only the server writes them, event by event.
create table brovik_inventory (
  owner_uid text not null,
  id text not null,
  name text not null,
  category text not null,
  unit text not null,
  qty numeric not null check (qty >= 0),
  cost numeric not null check (cost >= 0),
  reorder_level numeric not null check (reorder_level >= 0),
  used_qty numeric not null default 0,
  -- The newest first.
  usage_history jsonb not null default '[]',
  created_at_ms bigint not null,
  updated_at_ms bigint not null,
  archived_at_ms bigint,
  primary key (owner_uid, id)
);

create table brovik_inventory_events (
  owner_uid text not null,
  event_id text not null,
  item_id text not null,
  action text not null,
  data jsonb not null,
  created_at timestamptz not null default now(),
  primary key (owner_uid, event_id)
);
