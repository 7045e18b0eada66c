-- By the clock of the phone that has made the order, whatever it says.
alter table brovik_orders add made_at_ms bigint;

-- Both times tell an order that comes again from a new one with the same id.
alter table brovik_deleted_orders add made_at_ms bigint, add created_at_ms bigint;
