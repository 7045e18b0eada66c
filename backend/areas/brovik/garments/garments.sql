create policy "signed-in people choose garments" on brovik_global_garments
  for select using ((select caller_uid()) is not null);
create policy "signed-in people choose fabrics" on brovik_global_fabrics
  for select using ((select caller_uid()) is not null);

create policy "signed-in people see what businesses offer" on brovik_business_garments
  for select using ((select caller_uid()) is not null);
create policy "businesses choose what they offer" on brovik_business_garments
  for all using (business_uid = (select caller_uid()));

grant insert (
  id, business_uid, global_garment_id, garment_name, custom_name, image_uri, is_active,
  sort_order, metadata
), update (garment_name, custom_name, image_uri, is_active, sort_order, metadata) on brovik_business_garments to anon;
