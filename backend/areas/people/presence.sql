-- Everyone whom relationship_allows would allow. One query, as a policy would call it for each row.
create function people_in_reach() returns setof uuid
language sql stable security definer set search_path = public as $$
  select case when low_user_id = (select session_user_id()) then high_user_id else low_user_id end
  from ov_relationships
  where state = 'active'
    and (select session_user_id()) in (low_user_id, high_user_id)
    and not exists (
      select from ov_relationship_blocks
      where blocked_until > now()
        and (user_id, blocked_user_id) in ((low_user_id, high_user_id), (high_user_id, low_user_id))
    )
$$;

create policy "contacts see each other" on ov_presence
  for select using (
    user_id = (select session_user_id()) or user_id in (select people_in_reach())
  );

create policy "people add their own presence" on ov_presence
  for insert with check (user_id = (select session_user_id()));

create policy "people change their own presence" on ov_presence
  for update using (user_id = (select session_user_id()));

grant insert (user_id, status, call_status), update (status, call_status) on ov_presence to anon;

-- Phones judge by these times whether somebody is still there: a wrong clock would hide its owner.
create function stamp_presence() returns trigger
language plpgsql as $$
begin
  new.last_seen_at := now();
  new.updated_at := now();
  return new;
end
$$;

create trigger stamp_presence before insert or update on ov_presence
  for each row execute function stamp_presence();

alter publication supabase_realtime add table ov_presence;

-- Used by calls to say that a person is busy.
create function orvanta_write_presence(
  p_user_id uuid, p_status text, p_call_id text default '', p_call_type text default ''
) returns void
language sql as $$
  select note_in_call(p_call_id) where p_call_id <> '';
  insert into ov_presence (user_id, status, call_status)
  values (
    require_own_id(p_user_id),
    p_status,
    case when p_status in ('online', 'away', 'offline') then '' else p_status end
  )
  on conflict (user_id) do update
  set status = excluded.status,
    call_status = excluded.call_status
$$;
