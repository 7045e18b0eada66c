-- A phone that hasn't heard of it would store the order again.
create table brovik_deleted_orders (
  id text primary key,
  deleted_at timestamptz not null default now()
);
