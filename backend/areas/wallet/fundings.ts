import type { Database } from '../../hosted/database';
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
  await database.query('select complete_funding($1, $2, $3)', [reference, status, amount]);
}

/** Asks about the payments of the last day, as the provider's messages may get lost. */
export async function checkFundings(
  database: Database,
  provider: Provider,
  userId: string | null = null,
): Promise<void> {
  const open = await database.query<{ reference: string }>(
    `select reference from cofra_fundings
     where status <> 'paid' and created_at > now() - interval '1 day'
       and ($1::uuid is null or user_id = $1)
     order by created_at desc limit 20`,
    [userId],
  );
  await Promise.all(
    open.map(async ({ reference }) => {
      const payment = await provider.readPayment(reference);
      if (payment) await takeReport(database, payment);
    }),
  );
}
