create policy "verification staff see the profiles" on wallet_verification_profiles
  for select using ((select has_staff_role('super_admin', 'verification_admin')));

create policy "they decide" on wallet_verification_profiles
  for update using ((select has_staff_role('super_admin', 'verification_admin')));

grant update (
  "commandCenterStatus", "approvalNote", "rejectionReason", "holdReason", "decidedAccountId", "decidedAfter"
) on wallet_verification_profiles to anon;

alter publication supabase_realtime add table wallet_verification_profiles;

create function remember_owner() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  insert into cofra_owners (user_id, name) values (new.id, new.display_name) on conflict do nothing;
  return null;
end
$$;

create trigger remember_owner after insert or update on ov_users
  for each row when (trim(new.display_name) <> '') execute function remember_owner();

-- The bank has said whose account this is. Banks put the family name first, and write OLA for Ọlá.
create function add_bank_account(
  owner_id uuid, bank_name text, account_number text, holder_name text
) returns void
language plpgsql as $$
declare
  matches boolean := exists (
    select from cofra_owners where user_id = owner_id and words_of(name) = words_of(holder_name)
  );
  account cofra_bank_accounts;
begin
  -- The staff may decide at this moment, and lock it first, too.
  perform from wallet_verification_profiles where id = owner_id for update;
  insert into cofra_bank_accounts as known (user_id, bank, number, holder, is_matched)
  values (owner_id, bank_name, account_number, holder_name, matches)
  on conflict (user_id, bank, number) do update
  set holder = excluded.holder,
    -- With another holder it is another account, on which nobody has decided yet.
    id = case known.holder when excluded.holder then known.id else excluded.id end,
    is_refused = known.is_refused and known.holder = excluded.holder,
    is_matched = excluded.is_matched,
    is_approved = false,
    checked_at = now()
  returning * into account;
  insert into wallet_verification_profiles as profile (
    id, "latestAccountId", "latestAccountName", "latestBankName", "nameMatchStatus",
    "personalAccountVerified", "verifiedAt", "updatedAt"
  ) values (
    owner_id, account.id, holder_name, bank_name, case when matches then 'matched' else 'mismatch' end,
    matches, case when matches then now() end, now()
  )
  on conflict (id) do update
  set "latestAccountId" = excluded."latestAccountId",
    "latestAccountName" = excluded."latestAccountName",
    "latestBankName" = excluded."latestBankName",
    "nameMatchStatus" = excluded."nameMatchStatus",
    "personalAccountVerified" = excluded."personalAccountVerified",
    "verifiedAt" = excluded."verifiedAt",
    "updatedAt" = excluded."updatedAt",
    -- The staff have approved another account. What they hold or reject stays so, until there is an
    -- account that the bank knows as this person's.
    "commandCenterStatus" = case
      when not is_usable(account) then nullif(profile."commandCenterStatus", 'approved')
    end;
end
$$;

create function words_of(name text) returns text[]
language sql immutable as $$
  select array_agg(word order by word) from regexp_split_to_table(plain_letters(trim(name)), '[^[:alnum:]]+') word
$$;

-- Whether money can go there.
create function is_usable(account cofra_bank_accounts) returns boolean
language sql immutable as $$
  select account.is_approved or account.is_matched and not account.is_refused
$$;

-- Staff decide on the account that they have looked at, and on no later one. Of two decisions at the same time the
-- second one finds the first one made.
create function decide_on_bank_account() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  if new."commandCenterStatus" in ('approved', 'rejected', 'held') is not true then
    raise exception 'This can’t be decided here.' using errcode = '42501';
  end if;
  if new.id = session_user_id() then
    raise exception 'Somebody else has to decide on your own account.' using errcode = '42501';
  end if;
  if new."decidedAccountId" is distinct from old."latestAccountId" then
    raise exception 'The bank account has changed since. Look at it again before you decide.'
      using errcode = 'PT409';
  end if;
  -- Whoever has missed the answer decides again.
  if new."decidedAfter" <> old.updated_at
    and to_jsonb(old) ->> (old."commandCenterStatus" || 'ByUid') <> session_user_id()::text
  then
    raise exception 'Somebody else has already % this bank account. Look at it again before you decide.',
      old."commandCenterStatus"
      using errcode = 'PT409';
  end if;
  update cofra_bank_accounts
  set is_approved = new."commandCenterStatus" = 'approved',
    is_refused = new."commandCenterStatus" <> 'approved'
  where id = old."latestAccountId";
  perform note_decision(
    session_user_id(), 'verification_' || new."commandCenterStatus", 'wallet_verification_profile', old.id::text
  );
  -- The person's phone follows the wallet, which says whether they can withdraw.
  update cofra_wallets set balance = balance where user_id = new.id;
  -- Earlier decisions stay as they were, and the server says who has made this one, and when.
  return jsonb_populate_record(old, jsonb_build_object(
    'commandCenterStatus', new."commandCenterStatus",
    'decidedAccountId', new."decidedAccountId",
    new."commandCenterStatus" || 'ByUid', session_user_id(),
    new."commandCenterStatus" || 'At', now(),
    'updatedAt', now(),
    'updated_at', now()
  ) || case new."commandCenterStatus"
    when 'approved' then jsonb_build_object('approvalNote', new."approvalNote")
    when 'rejected' then jsonb_build_object('rejectionReason', new."rejectionReason")
    else jsonb_build_object('holdReason', new."holdReason")
  end);
end
$$;

create trigger decide_on_bank_account before update on wallet_verification_profiles
  for each row when (is_written_by_phone()) execute function decide_on_bank_account();

-- Why nothing can be withdrawn from a wallet, or null.
create function why_withdrawals_wait(owner_id uuid) returns text
language sql stable as $$
  select trim(concat(
    'Withdrawals wait until Orvanta has verified who owns this wallet. ',
    case "commandCenterStatus"
      when 'rejected' then as_sentence("rejectionReason") || ' You can add another bank account.'
      else as_sentence("holdReason")
    end
  ))
  from wallet_verification_profiles
  where id = owner_id and "commandCenterStatus" in ('held', 'rejected', 'more_info_requested')
$$;

-- `destination` is the account of a withdrawal, as it is named there.
create function require_verified(owner_id uuid, destination text default null) returns void
language plpgsql as $$
declare
  reason text := why_withdrawals_wait(owner_id);
begin
  if reason is null and exists (
    select from cofra_bank_accounts
    where user_id = owner_id and bank || ' ' || number = destination and is_refused
  ) then
    reason := 'Orvanta has not accepted the bank account of this withdrawal.';
  end if;
  if reason is not null then
    raise exception '%', reason using errcode = '42501';
  end if;
end
$$;
