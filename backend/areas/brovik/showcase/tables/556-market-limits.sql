-- A new listing's limits are stored just before it.
alter table brovik_market_limits
  alter constraint brovik_market_limits_listing_id_fkey deferrable initially deferred;
