-- For what a person may do so often only: each time counts for a while, and after `most` of it at once, the
-- next time has to wait.
create function count_use(what text, worth interval, most interval, person uuid, refusal text) returns void
language plpgsql security definer set search_path = public as $$
declare
  until timestamptz;
begin
  insert into ov_use_limits as used (user_id, use, counted_until) values (person, what, now() + worth)
  on conflict (user_id, use) do update set counted_until = greatest(used.counted_until, now()) + worth
  returning counted_until into until;
  if until > now() + most then
    raise exception '%', refusal using errcode = 'PT429';
  end if;
end
$$;
