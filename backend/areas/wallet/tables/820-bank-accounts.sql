-- What a bank's answer is compared with: the first name that somebody has given. The one in the profile
-- is changed by whoever holds the phone.
create table cofra_owners (
  user_id uuid primary key references ov_users (id) on delete cascade,
  name text not null
);

insert into cofra_owners (user_id, name)
select id, display_name from ov_users where trim(display_name) <> '';

-- By the staff. The bank's match doesn't count for it any more.
alter table cofra_bank_accounts add is_refused boolean not null default false;

-- The account that was checked last, and the one that the staff have looked at.
alter table wallet_verification_profiles
  add "latestAccountId" uuid,
  add "decidedAccountId" uuid;

update wallet_verification_profiles
set "latestAccountId" = (
  select id from cofra_bank_accounts
  where user_id = wallet_verification_profiles.id
  order by checked_at desc limit 1
);

update cofra_bank_accounts
set is_refused = true
from wallet_verification_profiles
where "latestAccountId" = cofra_bank_accounts.id and "commandCenterStatus" in ('held', 'rejected');
