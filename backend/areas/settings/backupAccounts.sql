create function ov_get_my_backup_account() returns jsonb
language sql stable security definer set search_path = public as $$
  select jsonb_build_object('provider', provider, 'email', email, 'status', status)
  from ov_backup_accounts where user_id = session_user_id()
$$;

create function ov_begin_my_backup_account(p_provider text, p_email text) returns jsonb
language sql volatile security definer set search_path = public as $$
  insert into ov_backup_accounts (user_id, provider, email)
  select session_user_id(), p_provider, p_email where session_user_id() is not null
  on conflict (user_id) do update
  set provider = excluded.provider, email = excluded.email, status = 'pending'
  returning jsonb_build_object('provider', provider, 'email', email, 'status', status)
$$;

create function ov_disconnect_my_backup_account() returns void
language sql volatile security definer set search_path = public as $$
  delete from ov_backup_accounts where user_id = session_user_id()
$$;
