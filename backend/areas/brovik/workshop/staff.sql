create policy "businesses keep their own staff" on brovik_staff
  for all using (business_uid = (select caller_uid()));

create trigger changes_of_member before insert or update on brovik_staff
  for each row when (is_written_by_phone()) execute function take_changes('payload', 'member of staff');
