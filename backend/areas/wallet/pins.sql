-- Four digits. Only somebody who has just signed in can replace theirs.
create function cofra_set_pin(p_pin text) returns jsonb
language plpgsql security definer set search_path = public as $$
declare
  me uuid := require_own_id(session_user_id());
begin
  if p_pin !~ '^\d{4}$' is not false then
    raise exception 'A PIN has four digits.';
  end if;
  -- Two phones may choose a first one at the same moment.
  insert into cofra_pins (user_id, hash) values (me, crypt(p_pin, gen_salt('bf', 10)))
  on conflict (user_id) do update
  set hash = excluded.hash, wrong_tries = 0, locked_until = null, set_at = now()
  where may_replace_pin(me);
  if not found then
    raise exception 'You have a PIN already. To choose a new one, sign out and in again first.' using errcode = '42501';
  end if;
  return jsonb_build_object('ok', true);
end
$$;

-- A session that a phone has renewed by itself proves nothing about the person.
create function may_replace_pin(owner_id uuid) returns boolean
language sql stable as $$
  select exists (
    select from ov_sessions session join cofra_pins using (user_id)
    where user_id = owner_id
      and token_hash = token_hash(
        nullif(current_setting('request.headers', true), '')::json ->> 'x-orvanta-session'
      )
      and auth_method is distinct from 'device_key'
      and session.created_at > greatest(set_at, now() - interval '15 minutes')
  )
$$;

-- Allows one payment or withdrawal of this amount. A wrong PIN is an answer, not an error: an error
-- would take back that the try was counted.
create function cofra_confirm_pin(p_pin text, p_reference text, p_amount bigint) returns jsonb
language plpgsql security definer set search_path = public as $$
declare
  me uuid := require_own_id(session_user_id());
  stored cofra_pins;
begin
  select * into stored from cofra_pins where user_id = me for update;
  if stored.user_id is null then
    return jsonb_build_object('result', 'none');
  end if;
  if stored.locked_until > now() then
    return jsonb_build_object('result', 'locked', 'lockedUntil', stored.locked_until);
  end if;
  if crypt(p_pin, stored.hash) = stored.hash then
    update cofra_pins set wrong_tries = 0, locked_until = null where user_id = me;
    delete from cofra_permits where user_id = me and expires_at < now();
    insert into cofra_permits (user_id, reference, amount) values (me, p_reference, p_amount)
    on conflict (user_id, reference) do update
    set amount = excluded.amount, expires_at = excluded.expires_at;
    return jsonb_build_object('result', 'right');
  end if;
  -- After a lock, the count begins anew.
  stored.wrong_tries := stored.wrong_tries % 5 + 1;
  stored.locked_until := case stored.wrong_tries when 5 then now() + interval '15 minutes' end;
  update cofra_pins
  set wrong_tries = stored.wrong_tries, locked_until = stored.locked_until
  where user_id = me;
  return jsonb_build_object(
    'result', case stored.wrong_tries when 5 then 'locked' else 'wrong' end,
    'triesLeft', 5 - stored.wrong_tries,
    'lockedUntil', stored.locked_until
  );
end
$$;

-- For one use, and for the amount that the person has seen.
create function use_permit(owner_id uuid, wanted text, amount bigint) returns void
language plpgsql as $$
declare
  shown bigint;
begin
  delete from cofra_permits
  where user_id = owner_id and reference = wanted and expires_at > now()
  returning cofra_permits.amount into shown;
  if shown is null then
    raise exception 'Confirm this with your PIN.' using errcode = '42501';
  end if;
  if shown <> amount then
    raise exception 'The amount has changed to %. Look at it again before you confirm it.',
      in_words(amount)
      using errcode = 'PT409';
  end if;
end
$$;
