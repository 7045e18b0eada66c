-- From here on, wallets count whole kobo, as the ledger does. All other tables are in naira.
alter table cofra_wallets alter balance drop default, alter reserved drop default;
alter table cofra_wallets
  alter balance type bigint using balance * 100,
  alter reserved type bigint using reserved * 100;
alter table cofra_wallets alter balance set default 0, alter reserved set default 0;

-- Money moves once for each cause. Nothing here is ever changed or deleted.
create table cofra_movements (
  id bigint generated always as identity primary key,
  kind text not null check (
    kind in (
      'opening', 'fund', 'pay', 'early_share', 'receipt', 'refund', 'withdraw', 'reject', 'settle'
    )
  ),
  -- The record that has caused it.
  subject text not null,
  created_at timestamptz not null default now(),
  unique (kind, subject)
);

-- In kobo, with a plus where the money arrives. The entries of a movement add up to 0.
create table cofra_entries (
  movement_id bigint not null references cofra_movements (id),
  -- "wallet:<person>", "reserve:<person>", "held:<receivable>", "platform" or "outside".
  account text not null,
  amount bigint not null check (amount <> 0),
  primary key (movement_id, account)
);

create index cofra_entries_account on cofra_entries (account, movement_id desc);

with opened as (
  insert into cofra_movements (kind, subject)
  select 'opening', user_id from cofra_wallets where balance + reserved > 0
  returning id, subject
)
insert into cofra_entries (movement_id, account, amount)
select opened.id, change.account, change.amount
from opened
join cofra_wallets on user_id = subject::uuid
cross join lateral (
  values
    ('wallet:' || user_id, balance),
    ('reserve:' || user_id, reserved),
    ('outside', -balance - reserved)
) change (account, amount)
where change.amount <> 0;
