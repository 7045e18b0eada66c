-- Null before the person's first phone has saved. Phones look each minute: the state itself, which may
-- be large, comes only if another phone has saved it since the one that this phone knows.
create function ov_get_my_state_mapping(
  p_session_token text,
  p_device_id text,
  p_known_at timestamptz
) returns jsonb
language plpgsql stable security definer set search_path = public as $$
declare
  me uuid := require_session(p_session_token);
begin
  return (
    select to_jsonb(mapping) - 'user_id'
      - case when device_id = p_device_id or saved_at = p_known_at then 'package' else '' end
    from ov_state_mappings mapping where user_id = me
  );
end
$$;

-- Both return the time by which the phone knows later that nobody else has saved since.
create function ov_save_my_state_mapping(
  p_session_token text,
  p_device_id text,
  p_package jsonb,
  p_mapping_version integer
) returns jsonb
language sql security definer set search_path = public as $$
  insert into ov_state_mappings (user_id, device_id, package, mapping_version)
  values (require_session(p_session_token), p_device_id, p_package, p_mapping_version)
  on conflict (user_id) do update set
    device_id = excluded.device_id,
    package = excluded.package,
    mapping_version = excluded.mapping_version,
    saved_at = clock_timestamp()
  returning to_jsonb(saved_at)
$$;

-- Replaces only some items of the state that was saved at the given time. Null where it is another one
-- by now: then the phone has to save all of its own.
create function ov_change_my_state_mapping(
  p_session_token text,
  p_device_id text,
  p_known_at timestamptz,
  p_changes jsonb
) returns jsonb
language sql security definer set search_path = public as $$
  update ov_state_mappings
  set device_id = p_device_id,
    saved_at = clock_timestamp(),
    package = package || (
      select jsonb_object_agg(part, items)
      from jsonb_each(p_changes) changes (part, change)
      cross join lateral (
        select coalesce(jsonb_agg(item), '[]')
        from (
          select item from jsonb_array_elements(package -> part) item
          where item <> all (array(select jsonb_array_elements(change -> 'removed')))
          union all
          select jsonb_array_elements(change -> 'added')
        ) kept
      ) list (items)
    )
  where user_id = require_session(p_session_token) and saved_at = p_known_at
  returning to_jsonb(saved_at)
$$;
