-- Phones may still have a rate for a while.
alter table brovik_taxes add column replaced_at timestamptz;

update brovik_taxes set replaced_at = now()
where percent <> coalesce(
  (select "vatPercent"::numeric from orvanta_global_settings where id = 'finance' and "vatPercent" ~ '^\d+(\.\d+)?$'), 0
);
