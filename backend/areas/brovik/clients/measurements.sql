create policy "businesses choose what they measure" on brovik_measurement_setup
  for all using (owner_uid = (select caller_uid()));

grant insert (owner_uid, fields, payload, updated_at),
  update (fields, payload, updated_at)
  on brovik_measurement_setup to anon;

create policy "people keep their own measurements" on brovik_individual_measurements
  for all using (owner_uid = (select caller_uid()));

grant insert (owner_uid, unit, template_fields, measurements, updated_at),
  update (unit, template_fields, measurements, updated_at)
  on brovik_individual_measurements to anon;
