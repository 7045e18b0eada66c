create function ov_get_my_backup_account() returns jsonb
language sql stable security definer set search_path = public as $$
  select jsonb_build_object('provider', provider, 'email', email, 'status', status)
  from ov_backup_accounts where user_id = session_user_id()
$$;
