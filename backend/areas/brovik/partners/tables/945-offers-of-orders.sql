-- Those that are still open end with the order, or with the work that they are about.
create index brovik_sublet_offers_order on brovik_sublet_offers (parent_order_id)
  where status in ('offered', 'negotiating');
