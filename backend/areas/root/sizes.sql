-- Whether a phone has asked for what happens now: in a table, or through a procedure that writes for it.
create function is_asked_by_phone() returns boolean
language sql stable as $$
  select coalesce(current_setting('request.headers', true), '') not in ('', '{}')
$$;

-- In bytes, as phones load whole rows, and lists of them. What is too large already may still change, as long as
-- it doesn't grow.
create function require_size() returns trigger
language plpgsql as $$
declare
  size int := octet_length(to_jsonb(new)::text);
begin
  if size > tg_argv[0]::int and (tg_op = 'INSERT' or size > octet_length(to_jsonb(old)::text)) then
    raise exception 'This is too long. Make it shorter, and try again.' using errcode = 'PT413';
  end if;
  return new;
end
$$;

do $$
declare
  found record;
begin
  for found in
    select oid::regclass as "table", case
      -- A page of 41 fits into one answer.
      when relname in ('ov_messages', 'ov_seclusion_messages', 'saved_messages') then 1400000
      -- With all that has happened to them.
      when relname in (
        'brovik_orders', 'brovik_invoices', 'brovik_job_requests', 'brovik_market_agreements'
      ) then 400000
      -- Many messages at once, which are fetched once.
      when relname = 'ov_group_history_transfers' then 10000000
      -- A page of the market, with 250 listings, fits into one answer, too.
      else 200000
    end as most
    from pg_class
    where relkind = 'r' and relnamespace = 'public'::regnamespace
      -- Short, and there are thousands of them for each message of a large group.
      and relname not in ('ov_conversation_members', 'ov_message_receipts')
  loop
    -- Triggers run by name: this one sees what the others have made of the row.
    execute format(
      'create trigger zz_has_size before insert or update on %s
         for each row when (is_asked_by_phone()) execute function require_size(%s)',
      found."table", found.most
    );
  end loop;
end
$$;
