-- When the order that the work belongs to was cancelled or deleted, while a partner had it in hand.
alter table brovik_sublets add column parent_cancelled_at timestamptz;
