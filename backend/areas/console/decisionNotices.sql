-- Only for functions that are "security definer": phones may not use the table.
create function tell_decision(person uuid, title text, body text) returns void
language plpgsql as $$
begin
  insert into decision_notices (user_id, title, body) values (person, tell_decision.title, trim(tell_decision.body));
  perform pg_notify('decision_notices', '');
end
$$;
