import type { Database } from '../../hosted/database';
import { Refusal } from '../area';
import type { Provider, ReportedPayment } from './provider';

/** Takes over what the provider says. The first success counts, and only once. */
export async function takeReport(
  database: Database,
  { reference, status, amount, currency }: ReportedPayment,
): Promise<void> {
  if (status === 'open') return;
  if (currency !== 'NGN') {
    console.error(`The payment ${reference} came in ${currency}. Somebody has to look at it.`);
    return;
  }
  if (status === 'paid' && amount <= 0) {
    throw new Refusal(400, 'no_amount', 'A payment has to be more than 0.');
  }
  await database.query('select complete_funding($1, $2, $3)', [reference, status, amount]);
}

const atOnce = 20;

/**
 * Asks about payments without a final answer, as the provider's messages may get lost: those that have
 * waited longest first. Returns how many it has asked about.
 */
async function askAbout(
  database: Database,
  provider: Provider,
  condition: string,
  values: unknown[] = [],
): Promise<number> {
  const waiting = await database.query<{ reference: string }>(
    `update cofra_fundings set asked_at = now()
     where reference in (
       select reference from cofra_fundings
       where status in ('open', 'failed') and ${condition}
       order by asked_at limit ${atOnce}
       for update skip locked
     )
     returning reference`,
    values,
  );
  await Promise.all(
    waiting.map(async ({ reference }) => {
      const payment = await provider.readPayment(reference);
      if (payment) await takeReport(database, payment);
    }),
  );
  return waiting.length;
}

/** Never gives up: a transfer may come after days. The older a payment is, the longer are the pauses. */
export async function checkFundings(database: Database, provider: Provider): Promise<void> {
  const isDue = `asked_at + greatest((asked_at - created_at) / 10, interval '1 minute') <= now()`;
  while ((await askAbout(database, provider, isDue)) === atOnce);
}

/** For the one whose wallet opens. It waits only for what they may just have paid. */
export async function checkFundingsOf(
  database: Database,
  provider: Provider,
  userId: string,
): Promise<void> {
  const isNew = `created_at > now() - interval '1 hour'`;
  const others = `user_id = $1 and not ${isNew} and asked_at < now() - interval '1 minute'`;
  askAbout(database, provider, others, [userId]).catch(warn);
  await askAbout(database, provider, `user_id = $1 and ${isNew}`, [userId]).catch(warn);
}

export const warn = (error: unknown) => console.warn('[Cofra] The provider was not asked', error);
