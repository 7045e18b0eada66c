-- Shared by the rules of all tailoring tables.

create function caller_uid() returns text
language sql stable as $$ select session_user_id()::text $$;

-- The condition of all guards: the server itself may write everything. Not for functions that are
-- "security definer".
create function is_written_by_phone() returns boolean
language sql stable as $$ select current_user = 'anon' $$;
