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

create function ov_save_my_state_mapping(
  p_session_token text,
  p_device_id text,
  p_package jsonb,
  p_mapping_version integer
) returns void
language plpgsql security definer set search_path = public as $$
declare
  me uuid := require_session(p_session_token);
begin
  insert into ov_state_mappings (user_id, device_id, package, mapping_version)
  values (me, p_device_id, p_package, p_mapping_version)
  on conflict (user_id) do update set
    device_id = excluded.device_id,
    package = excluded.package,
    mapping_version = excluded.mapping_version,
    saved_at = clock_timestamp();
end
$$;
