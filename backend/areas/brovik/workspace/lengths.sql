-- The other side's phone draws lists of these. One endless text or number would push all others out of sight.
-- What was there before may stay.
create function require_short_values() returns trigger
language plpgsql as $$
declare
  written jsonb := to_jsonb(new);
  stored jsonb := case when tg_op = 'UPDATE' then to_jsonb(old) end;
  too_large jsonpath := '$.** ? (@.type() == "number" && (@ > 1e13 || @ < -1e13))';
  -- The rest are names, titles, numbers and the like.
  long_texts text := 'description|note|message|reason|scope|address|image|photo|ur[il]$|logo|avatar|path';
begin
  if exists (
    select from jsonb_each(written)
    where value is distinct from stored -> key
      and jsonb_typeof(value) = 'string' and length(value #>> '{}') > case when key ~ long_texts then 20000 else 300 end
  ) then
    raise exception 'This is too long. Names and titles have up to 300 letters, descriptions and notes up to 20,000.';
  end if;
  -- Times in milliseconds are numbers, too.
  if jsonb_path_exists(written, too_large) and jsonb_path_exists(stored, too_large) is not true then
    raise exception 'This amount is too large.';
  end if;
  return new;
end
$$;

do $$
declare
  shared text;
begin
  foreach shared in array '{
    brovik_job_requests, brovik_orders, brovik_invoices, brovik_business_handshakes,
    brovik_business_profiles, brovik_business_garments, brovik_following_businesses, brovik_catalog,
    brovik_market_listings, brovik_market_agreements, brovik_relay_attachments, brovik_sublet_offers,
    brovik_sublet_negotiation_rounds, brovik_sublet_progress, brovik_transaction_evidence,
    brovik_contacts, brovik_dispute_cases, cofra_requests, items, admin_audit_logs, commander_audit_events
  }'::text[] loop
    -- Triggers run by name: this one sees what the others have made of the row.
    execute format(
      'create trigger zz_are_values_short before insert or update on %I
         for each row when (is_asked_by_phone()) execute function require_short_values()', shared
    );
  end loop;
end
$$;
