-- Only for functions that are "security definer": phones may not use the table.
create function tell_decision(person uuid, title text, body text, push_type text default 'cofra')
returns void
language plpgsql as $$
begin
  insert into decision_notices (user_id, title, body, type)
  values (person, tell_decision.title, trim(tell_decision.body), push_type);
  perform pg_notify('decision_notices', '');
end
$$;
