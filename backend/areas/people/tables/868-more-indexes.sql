-- Deleting an account looks for its rows there.
create index brovik_following_businesses_business on brovik_following_businesses (business_uid);
create index tamsel_render_jobs_person on tamsel_render_jobs (uid);

-- The directory counts and sorts only what it shows.
drop index kelbo_businesses_by_name;
create index kelbo_businesses_listed
  on kelbo_businesses (lower(coalesce(nullif(trading_name, ''), legal_name)), id)
  where verification_level in ('business-verified', 'enhanced-verified')
    and coalesce(decision, 'approved') = 'approved';
