-- Stands in the place of the recipient's push token, which no other phone gets to know.
create function orvanta_get_fcm_token(p_user_id text) returns jsonb
language plpgsql security definer set search_path = public as $$
declare
  new_ticket text := encode(gen_random_bytes(24), 'hex');
begin
  if may_notify(caller_uid(), p_user_id) is not true or not exists (
    select from ov_devices
    where user_id = as_uuid(p_user_id) and push_token is not null and revoked_at is null
  ) then
    return jsonb_build_object('ok', false);
  end if;
  insert into push_tickets values (new_ticket, caller_uid(), p_user_id, now() + interval '5 minutes');
  return jsonb_build_object('ok', true, 'token', new_ticket);
end
$$;
