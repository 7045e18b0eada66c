-- Each search moves it on by what it counts for. Far ahead of the clock, the person has to wait.
create table ov_search_limits (
  user_id uuid primary key references ov_users (id) on delete cascade,
  counted_until timestamptz not null
);

-- Numbers are found whole, by the index that keeps them apart.
drop index ov_users_digits;
