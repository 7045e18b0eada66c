-- The other side's phone loads lists of these whole. One endless text or number would keep it from all the
-- others.
create function require_short_values() returns trigger
language plpgsql as $$
declare
  written jsonb := to_jsonb(new);
  -- The rest are names, titles, numbers and the like.
  long_texts text := 'description|note|message|reason|scope|address|image|photo|ur[il]$|logo|avatar|path';
begin
  if length(written::text) > 200000 or exists (
    select from jsonb_each(written)
    where jsonb_typeof(value) = 'string' and length(value #>> '{}') > case when key ~ long_texts then 20000 else 300 end
  ) then
    raise exception 'This is too long. Names and titles have up to 300 letters, descriptions and notes up to 20,000.';
  end if;
  -- Times in milliseconds are numbers, too.
  if jsonb_path_exists(written, '$.** ? (@.type() == "number" && (@ > 1e13 || @ < -1e13))') then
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
    cofra_requests, items
  }'::text[] loop
    -- Triggers run by name, so this one comes first.
    execute format(
      'create trigger are_values_short before insert or update on %I
         for each row when (is_written_by_phone()) execute function require_short_values()', shared
    );
  end loop;
end
$$;
