/*
 * Answers the app's requests about the wallet: its state and history, payments into it, and bank
 * accounts. The database keeps the money and its rules, while the provider knows the banks, the
 * payment page and the holders of accounts. Routes that show a payment's result first check the
 * person's fundings, so that the reply is up to date. Queries for a person are bound to `me`, the
 * one who asks.
 */
import type { ReplyOf } from '../../../contract/api';
import {
  addBankAccount,
  type BankAccount,
  beginFunding,
  readFunding,
  readWallet,
  readWalletHistory,
  reportPayment,
  type Wallet,
  type WalletMovement,
} from '../../../contract/wallet';
import type { Answer } from '../answer';
import { type Backend, Refusal } from '../area';
import { checkFundingsOf, takeReport } from './fundings';
import type { Provider } from './provider';

const pageLength = 30;

export function answerWallet(answer: Answer, { database }: Backend, provider: Provider): void {
  answer(readWallet, async (_request, { me }) => {
    // The wallet opens without the provider, too: it tells of the payment later.
    const [banks] = await Promise.all([
      provider.readBanks().catch(() => []),
      checkFundingsOf(database, provider, me),
    ]);
    // Read only after the check above has ended, so that the wallet includes what the check
    // changed.
    const [found] = await database.query<{ wallet: Omit<Wallet, 'banks'> }>(
      'select wallet_of($1) as wallet',
      [me],
    );
    if (!found) throw new Error('The database has not answered.');
    return { ...found.wallet, banks };
  });

  answer(readWalletHistory, async ({ before }, { me }) => {
    const movements = await database.query<WalletMovement>(
      `select id::text, kind, request, amount, to_json("at") #>> '{}' as "at", "with", status, note,
         title, invoice, "order"
       from wallet_history($1, $2, $3)`,
      [me, before || null, pageLength],
    );
    // A full page may have more behind it, so its last id becomes `next`, which the app sends as
    // `before`. Of 75 movements the pages hold 30, 30 and 15, and the third ends the list. Of 60,
    // a third page comes back empty and ends it.
    const isLast = movements.length < pageLength;
    return { movements, next: isLast ? null : (movements.at(-1)?.id ?? null) };
  });

  answer(beginFunding, async ({ amount, link }, { me, header }) => {
    // Refuses 0 as well as a missing amount. Unlike the panel's deposit, this route gets kobo and
    // stores them unchanged.
    if (!amount) throw new Refusal(400, 'no_amount', 'Enter an amount in naira.');
    const [funding] = await database.query<{ reference: string }>(
      'insert into cofra_fundings (user_id, amount) values ($1, $2) returning reference',
      [me, amount],
    );
    if (!funding) throw new Error('The payment could not be stored.');
    // Only browsers name their origin.
    const origin = header('origin');
    // After paying, a browser returns to the wallet's page on the website it came from, and a
    // phone to the link that the app sent.
    const returnTo = origin ? `${origin}/cofra/funding` : link;
    const payment = { ...funding, amount, returnTo };
    return { ...funding, page: provider.pageFor(payment, `http://${header('host')}`) };
  });

  answer(readFunding, async ({ reference }, { me }) => {
    await checkFundingsOf(database, provider, me);
    // Asks for the owner, too, so somebody else's reference gets the same 404 as an unknown one.
    const [funding] = await database.query<ReplyOf<typeof readFunding>>(
      'select status from cofra_fundings where reference = $1 and user_id = $2',
      [reference, me],
    );
    if (!funding) throw new Refusal(404, 'no_payment', 'This payment was not found.');
    return funding;
  });

  // Needs no `me`: the report brings a signature, which the provider takes together with the
  // message.
  answer(reportPayment, ({ message, signature }) =>
    takeReport(database, provider.open(message, signature)),
  );

  answer(addBankAccount, async ({ bank, number }, { me }) => {
    const [person] = await database.query<{ name: string }>(
      'select display_name as name from ov_users where id = $1',
      [me],
    );
    // The holder's name comes from the provider and not from the app's request, which names only
    // the bank and the number.
    const holder = await provider.readHolder(bank, number, person?.name ?? '');
    await database.query('select add_bank_account($1, $2, $3, $4)', [me, bank, number, holder]);
    // Read back, because the database decides whether the account is usable or refused.
    const [account] = await database.query<BankAccount>(
      `select id, bank, number, holder, is_usable(account) as "isUsable",
         is_refused as "isRefused" from cofra_bank_accounts account
       where user_id = $1 and bank = $2 and number = $3`,
      [me, bank, number],
    );
    // The account can change between the two queries, and then no row fits any more.
    if (!account) throw new Refusal(409, 'account_changed', 'Add this account again.');
    return { account };
  });
}
