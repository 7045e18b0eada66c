create policy "businesses keep their own staff" on brovik_staff
  for all using (business_uid = (select caller_uid()));

grant insert (
  business_uid, id, staff_id, tailor_uid, staff_uid, staff_name, staff_phone, staff_email, role,
  department, skill_tags, active_jobs, completed_jobs, status, source, payload, created_at_ms,
  updated_at_ms
), update (
  staff_id, tailor_uid, staff_uid, staff_name, staff_phone, staff_email, role, department,
  skill_tags, active_jobs, completed_jobs, status, source, payload, updated_at_ms
) on brovik_staff to anon;

alter publication supabase_realtime add table brovik_staff;

create trigger changes_of_member before insert or update on brovik_staff
  for each row when (is_written_by_phone()) execute function take_changes('payload', 'member of staff');

-- Two phones may give new people the same code. One that comes a second time is the same member.
create function guard_member() returns trigger
language plpgsql as $$
declare
  holder text;
begin
  if 'id' = any (changed_fields(new.payload)) then
    select staff_name into holder from brovik_staff
    where business_uid = new.business_uid and id = new.id
      and created_at_ms is distinct from new.created_at_ms;
    if found then
      raise exception 'The code % belongs to % already. Choose another one.', new.id, holder
        using errcode = 'PT409';
    end if;
  end if;
  new.staff_id := new.id;
  return new;
end
$$;

create trigger guard_member before insert on brovik_staff
  for each row when (is_written_by_phone()) execute function guard_member();

create trigger values_once before insert or update on brovik_staff
  for each row execute function keep_values_once('payload', 'ownerUid', 'name', 'phone', 'email', 'skills');
