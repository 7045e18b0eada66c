import { formatMoney, moneyOf } from '../../../base/money';
import { type Backend, type DevPanel, type DevRow, Refusal } from '../area';

interface WalletRow {
  id: string;
  name: string;
  balance: number;
  reserved: number;
  accountName: string | null;
}

/** In naira. */
const fee = 50;

async function listWallets({ database }: Backend): Promise<DevRow[]> {
  const wallets = await database.query<WalletRow>(
    `select person.id, display_name as name, "latestAccountName" as "accountName",
       coalesce(balance, 0)::float as balance, coalesce(reserved, 0)::float as reserved
     from ov_users person
     left join cofra_wallets on user_id = person.id
     left join wallet_verification_profiles profile on profile.id = person.id
     order by person.created_at desc limit 100`,
  );
  return wallets.map(({ id, name, balance, reserved, accountName }) => ({
    key: id,
    title: name || 'Without a name',
    details: [
      formatMoney(moneyOf(balance)),
      reserved > 0 && `${formatMoney(moneyOf(reserved))} reserved`,
      accountName && `bank account of ${accountName}`,
    ]
      .filter(Boolean)
      .join(' · '),
    actions: {
      deposit: { label: 'Add money…', asks: 'Naira', example: '50000' },
      ...(balance > fee && {
        withdraw: { label: 'Withdraw…', asks: 'Naira', example: '12500' },
      }),
      checkAccount: {
        label: 'Check bank account…',
        asks: 'Name that the bank has',
        example: name,
      },
    },
  }));
}

/** Amounts are in naira. */
export const deposit = ({ database }: Backend, userId: string, amount: string) =>
  database.query(
    `insert into cofra_wallets (user_id, balance) values ($1, $2)
     on conflict (user_id) do update set balance = cofra_wallets.balance + excluded.balance`,
    [userId, amount],
  );

/** Returns the request's id. */
export async function withdraw({ database }: Backend, userId: string, amount: string) {
  const [request] = await database.query<{ id: string | null }>(
    `select request_withdrawal($1, $2, $3, 'Zuma Bank 0123456789') as id`,
    [userId, amount, fee],
  );
  if (!request?.id) throw new Refusal(409, 'no_money', 'There is not enough money for this.');
  return request.id;
}

/** The bank tells the account's name, which should be the person's. */
export const checkAccount = ({ database }: Backend, userId: string, accountName: string) =>
  database.query(
    `insert into wallet_verification_profiles (
       id, "latestAccountName", "latestBankName", "nameMatchStatus", "personalAccountVerified",
       "verifiedAt", "updatedAt"
     )
     select id, $2, 'Zuma Bank', case when matches then 'matched' else 'mismatch' end, matches,
       case when matches then now() end, now()
     from (select id, lower(display_name) = lower($2) as matches from ov_users where id = $1) person
     on conflict (id) do update set
       "latestAccountName" = excluded."latestAccountName",
       "nameMatchStatus" = excluded."nameMatchStatus",
       "personalAccountVerified" = excluded."personalAccountVerified",
       "verifiedAt" = excluded."verifiedAt",
       "updatedAt" = excluded."updatedAt"`,
    [userId, accountName],
  );

export const walletPanel: DevPanel = {
  id: 'wallet',
  title: 'Cofra',
  hint: `Here you are the people with their wallets, and the bank. A withdrawal costs ${formatMoney(moneyOf(fee))}.`,
  rows: listWallets,
  actions: { deposit, withdraw, checkAccount },
};
