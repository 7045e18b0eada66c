-- Phones tell each minute that the app is still open. Those that die, or lose the app, never close the session.
create function end_of_usage(usage ov_usage_sessions) returns timestamptz
language sql stable as $$
  select coalesce(
    usage.closed_at, case when usage.seen_at < now() - interval '3 minutes' then usage.seen_at end
  )
$$;
