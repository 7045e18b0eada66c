create policy "signed-in people see the platform's settings" on orvanta_global_settings
  for select using ((select session_user_id()) is not null);

create policy "finance staff set them" on orvanta_global_settings
  for all using ((select has_staff_role('super_admin', 'finance_admin')));

grant insert (id, currency, "vatEnabled", "vatPercent", source, updated_at, metadata),
  update (currency, "vatEnabled", "vatPercent", source, updated_at, metadata)
  on orvanta_global_settings to anon;

revoke delete on orvanta_global_settings from anon, authenticated;

alter publication supabase_realtime add table orvanta_global_settings;

-- Orders take their tax from here.
create function guard_finance() returns trigger
language plpgsql as $$
begin
  if (as_number(new."vatPercent") between 0 and 100) is not true then
    raise exception 'The VAT rate is a number from 0 to 100.';
  end if;
  if is_written_by_phone() then
    new."updatedBy" := session_user_id();
    new."updatedAt" := extract(epoch from now()) * 1000;
  end if;
  return new;
end
$$;

create trigger guard_finance before insert or update on orvanta_global_settings
  for each row when (new.id = 'finance') execute function guard_finance();
