-- When the server has last stored the order. Phones load again only what has changed.
alter table brovik_orders add column changed_at timestamptz not null default now();
