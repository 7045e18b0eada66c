/*
 * Lets a developer play the people with wallets, and their bank, from a panel. The rows come from
 * one query, and each offers actions that run the database's own functions for funding,
 * withdrawing and adding an account. Amounts are typed in naira and stored in kobo.
 */
import { randomUUID } from 'node:crypto';

import { formatMoney, minorUnits, moneyOf } from '../../../base/money';
import { isDatabaseError } from '../../hosted/failures';
import { type Backend, type DevPanel, type DevRow, Refusal } from '../area';

interface WalletRow {
  id: string;
  name: string;
  /** In kobo. */
  balance: number;
  reserved: number;
  accountName: string | null;
}

/**
 * The left joins keep people who have no wallet or verification yet: their sums count as 0 and
 * their account name stays null. Only the 100 newest people are listed. Details that don't apply
 * become `false` or null and are filtered out, and withdrawing is offered only for a balance above
 * 0.
 */
async function listWallets({ database }: Backend): Promise<DevRow[]> {
  const wallets = await database.query<WalletRow>(
    `select person.id, display_name as name, "latestAccountName" as "accountName",
       coalesce(balance, 0) as balance, coalesce(reserved, 0) as reserved
     from ov_users person
     left join cofra_wallets on user_id = person.id
     left join wallet_verification_profiles profile on profile.id = person.id
     order by person.created_at desc limit 100`,
  );
  return wallets.map(({ id, name, balance, reserved, accountName }) => ({
    key: id,
    title: name || 'Without a name',
    details: [
      formatMoney(minorUnits(balance)),
      reserved > 0 && `${formatMoney(minorUnits(reserved))} reserved`,
      accountName && `bank account of ${accountName}`,
    ]
      .filter(Boolean)
      .join(' · '),
    actions: {
      deposit: { label: 'Add money…', asks: 'Naira', example: '50000' },
      ...(balance > 0 && {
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

/** As if the person had paid on the payment provider's page. The amount is in naira. */
export async function deposit({ database }: Backend, userId: string, naira: string) {
  // Turns naira into kobo: 50000 becomes 5000000.
  const amount = moneyOf(naira).minor;
  if (amount <= 0) throw new Refusal(400, 'no_amount', 'A payment has to be more than 0.');
  // The funding has to be stored first, because the database makes the reference by which the next
  // query completes it.
  const [funding] = await database.query<{ reference: string }>(
    'insert into cofra_fundings (user_id, amount) values ($1, $2) returning reference',
    [userId, amount],
  );
  await database.query(`select complete_funding($1, 'paid', $2)`, [funding?.reference, amount]);
}

/** Returns the request's id. The amount is in naira. */
export async function withdraw({ database }: Backend, userId: string, amount: string) {
  // Made here, so that it can be returned without reading it from the query's result.
  const id = randomUUID();
  try {
    await database.query(`select request_withdrawal($1, $2, $3, 'Zuma Bank 0123456789')`, [
      id,
      userId,
      moneyOf(amount).minor,
    ]);
  } catch (error) {
    // The database decides whether the withdrawal is possible, and its message reaches the person
    // as a 409. Other errors, such as a bug in this code, pass unchanged.
    if (isDatabaseError(error)) throw new Refusal(409, 'no_money', error.message);
    throw error;
  }
  return id;
}

/** The bank tells the account's name, which should be the person's. */
export const checkAccount = ({ database }: Backend, userId: string, accountName: string) =>
  database.query(`select add_bank_account($1, 'Zuma Bank', '0123456789', $2)`, [
    userId,
    accountName,
  ]);

/**
 * The names of the actions have to match those that the rows offer. An action gets the row's key,
 * which is the person's id, and then the typed text.
 */
export const walletPanel: DevPanel = {
  id: 'wallet',
  title: 'Cofra',
  hint: 'Here you are the people with their wallets, and the bank. Of the account numbers that people enter in the app, those that end in 0 belong to somebody else, and those in 00 don’t exist.',
  rows: listWallets,
  actions: { deposit, withdraw, checkAccount },
};
