-- Shared by the rules of all tailoring tables.

create function caller_uid() returns text
language sql stable as $$ select session_user_id()::text $$;

-- The condition of all guards: the server itself may write everything. Not for functions that are
-- "security definer".
create function is_written_by_phone() returns boolean
language sql stable as $$ select current_user = 'anon' $$;

-- Some ids can be foretold, as they name another record. Whoever took one first would lock out its owner.
create function require_right_id(id text, prefix text, right_id text) returns void
language plpgsql immutable as $$
begin
  if starts_with(id, prefix) and id is distinct from right_id then
    raise exception 'This id belongs to another record.';
  end if;
end
$$;
