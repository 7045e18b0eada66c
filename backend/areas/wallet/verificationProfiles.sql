create policy "verification staff see the profiles" on wallet_verification_profiles
  for select using ((select has_staff_role('super_admin', 'verification_admin')));

create policy "they decide in their own name" on wallet_verification_profiles
  for update using ((select has_staff_role('super_admin', 'verification_admin')))
  with check (
    (select session_user_id()) = case "commandCenterStatus"
      when 'approved' then "approvedByUid"
      when 'rejected' then "rejectedByUid"
      when 'held' then "heldByUid"
    end
  );

-- What the bank has said is not theirs to change.
revoke update on wallet_verification_profiles from anon, authenticated;

grant update (
  "commandCenterStatus", "approvedByUid", "approvalNote", "approvedAt", "rejectedByUid",
  "rejectionReason", "rejectedAt", "heldByUid", "holdReason", "heldAt", "updatedAt", updated_at,
  metadata
) on wallet_verification_profiles to anon;

alter publication supabase_realtime add table wallet_verification_profiles;

-- The bank has said whose account this is. Banks put the family name first.
create function add_bank_account(
  owner_id uuid, bank_name text, account_number text, holder_name text
) returns void
language plpgsql as $$
declare
  matches boolean := (
    select coalesce(words_of(display_name) = words_of(holder_name), false) from ov_users where id = owner_id
  );
begin
  insert into cofra_bank_accounts as known (user_id, bank, number, holder, is_matched)
  values (owner_id, bank_name, account_number, holder_name, matches)
  on conflict (user_id, bank, number) do update
  set holder = excluded.holder,
    is_matched = excluded.is_matched,
    is_approved = false,
    checked_at = now();
  insert into wallet_verification_profiles as profile (
    id, "latestAccountName", "latestBankName", "nameMatchStatus", "personalAccountVerified",
    "verifiedAt", "updatedAt"
  ) values (
    owner_id, holder_name, bank_name, case when matches then 'matched' else 'mismatch' end, matches,
    case when matches then now() end, now()
  )
  on conflict (id) do update
  set "latestAccountName" = excluded."latestAccountName",
    "latestBankName" = excluded."latestBankName",
    "nameMatchStatus" = excluded."nameMatchStatus",
    "personalAccountVerified" = excluded."personalAccountVerified",
    "verifiedAt" = excluded."verifiedAt",
    "updatedAt" = excluded."updatedAt",
    -- The staff have approved another account. What they hold or reject stays so.
    "commandCenterStatus" = nullif(profile."commandCenterStatus", 'approved');
end
$$;

create function words_of(name text) returns text[]
language sql immutable as $$
  select array_agg(word order by word) from regexp_split_to_table(lower(trim(name)), '[^[:alnum:]]+') word
$$;

-- The approval counts for the account that was checked last, and for no later one.
create function approve_bank_account() returns trigger
language plpgsql security definer set search_path = public as $$
begin
  update cofra_bank_accounts set is_approved = true
  where id = (
    select id from cofra_bank_accounts where user_id = new.id order by checked_at desc limit 1
  );
  return null;
end
$$;

create trigger approve_bank_account after update on wallet_verification_profiles
  for each row when (
    new."commandCenterStatus" = 'approved' and old."commandCenterStatus" is distinct from 'approved'
  )
  execute function approve_bank_account();

create function require_verified(owner_id uuid) returns void
language plpgsql as $$
begin
  if exists (
    select from wallet_verification_profiles
    where id = owner_id and "commandCenterStatus" in ('held', 'rejected', 'more_info_requested')
  ) then
    raise exception 'Withdrawals wait until Orvanta has verified who owns this wallet.'
      using errcode = '42501';
  end if;
end
$$;
