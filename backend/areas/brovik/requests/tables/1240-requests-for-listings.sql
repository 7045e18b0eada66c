create index brovik_job_requests_listing on brovik_job_requests ((payload ->> 'marketListingId'))
  where payload ->> 'marketListingId' is not null;
