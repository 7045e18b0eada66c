create policy "people keep their own designs" on brovik_tamsel_designs
  for all using (owner_uid = (select caller_uid()));

grant insert (
  id, owner_uid, title, status, engine, prompt, generated_image, payload, created_at, updated_at
), update (title, status, engine, prompt, generated_image, payload, updated_at) on brovik_tamsel_designs to anon;

create trigger values_once before insert or update on brovik_tamsel_designs
  for each row execute function keep_values_once('payload', 'userUid', 'clientUid', 'supabaseId', 'supabaseUpdatedAt');
