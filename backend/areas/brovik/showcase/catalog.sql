create policy "businesses keep their works" on brovik_catalog
  for all using (tailor_uid = (select caller_uid()));
create policy "others see works that their client allowed to be shown" on brovik_catalog
  for select using (
    (select caller_uid()) is not null
    and lower(coalesce(metadata ->> 'status', 'active')) = 'active'
    and metadata ->> 'catalogKind' = 'completed_work_portfolio'
    and lower(metadata ->> 'visibility') = 'client_visible'
    and lower(metadata ->> 'clientConsent') = 'allowed'
  );
