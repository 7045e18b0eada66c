create policy "businesses choose what they measure" on brovik_measurement_setup
  for all using (owner_uid = (select caller_uid()));

create policy "people keep their own measurements" on brovik_individual_measurements
  for all using (owner_uid = (select caller_uid()));
