create table brovik_job_ratings (
  id uuid primary key default gen_random_uuid(),
  -- One for each order.
  order_id text not null unique,
  business_uid text not null,
  client_uid text not null,
  overall_rating int not null check (overall_rating between 1 and 5),
  workmanship_rating int check (workmanship_rating between 1 and 5),
  fit_rating int check (fit_rating between 1 and 5),
  timeliness_rating int check (timeliness_rating between 1 and 5),
  communication_rating int check (communication_rating between 1 and 5),
  review_text text not null default '' check (length(review_text) <= 2000),
  attribution_mode text not null check (attribution_mode in ('verified_client', 'first_name_initial')),
  status text not null default 'published',
  rated_at timestamptz not null default now()
);

create index brovik_job_ratings_business on brovik_job_ratings (business_uid, rated_at desc);
create index brovik_job_ratings_client on brovik_job_ratings (client_uid);
