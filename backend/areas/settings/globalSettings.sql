create policy "signed-in people see the platform's settings" on orvanta_global_settings
  for select using ((select session_user_id()) is not null);

create policy "finance staff set them" on orvanta_global_settings
  for all using ((select has_staff_role('super_admin', 'finance_admin')));

revoke delete on orvanta_global_settings from anon, authenticated;

alter publication supabase_realtime add table orvanta_global_settings;
