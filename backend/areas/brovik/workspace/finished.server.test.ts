/*
 * Takes an order and a market sale all the way to payment and receipt, then tries to change their
 * records as the people involved. For each column that a phone may update, several values are
 * written under that person's session inside a transaction that is rolled back. The names of the
 * columns that really changed must equal a fixed list, so the test guards which parts of a
 * finished deal stay open.
 */
import { type Client as Connection, escapeLiteral } from 'pg';

import type { Fields } from '@/base/fields';
import { withClient } from '../../../hosted/databases';
import { takeFilm } from '../../../testing/films';
import { agreeOnOrder, openWallet, payInvoice, sendInvoice } from '../../../testing/paidWork';
import type { Person } from '../../../testing/server';
import { type Business, type Client, openBusiness, openClient } from '../../../testing/workshops';

/** An order, paid in Cofra, and in the client's hands. */
async function finishOrder(ada: Client, folake: Business): Promise<Fields> {
  const order = await agreeOnOrder(ada, folake);
  await payInvoice(ada, await sendInvoice(folake, order), 89_385);
  const film = (person: Person, kind: string) => takeFilm(person, kind, { order_id: order.id });
  // The film comes first because its id goes along with the step to `ready`.
  const packagingEvidenceId = await film(folake, 'tb_original_packaging_video');
  // The next write spreads the returned `ready`, so it builds on the stored order and not on the
  // older `order`.
  const ready = await folake.upsertOrder({ ...order, packagingEvidenceId, status: 'ready' });
  await folake.upsertOrder({ ...ready, handoverStatus: 'dispatched' });
  await ada.client
    .rpc('brovik_confirm_order_receipt', {
      p_order_id: order.id,
      p_evidence_id: await film(ada, 'ic_receipt_opening_video'),
      p_receipt_at: new Date(),
    })
    .throwOnError();
  return order;
}

/** The same for a garment of the market. */
async function finishSale(ada: Client, folake: Business): Promise<string> {
  const listing = { id: `MKT-${folake.id}`, sellerUid: folake.id, title: 'Gown', quantity: 1 };
  const price = { pricingMode: 'fixed', askingPrice: 200 };
  await folake.upsertMarketListing({ ...listing, metadata: price });
  // Ids built from the person's id keep the records of different test people apart.
  const [id, request_id] = [`MAG-${ada.id}`, `MREQ-${ada.id}`];
  const wish = { requestKind: 'market_purchase', marketListingId: listing.id };
  await ada.upsertBrovikJobRequest(request_id, {
    senderUid: ada.id,
    receiverUid: folake.id,
    ...wish,
  });
  // A function, because each call starts a new query: one for the insert and one for each update
  // below.
  const sales = () => folake.client.from('brovik_market_agreements');
  const concluded = sales().insert({ id, request_id }).select().single();
  const { data: sale } = await concluded.throwOnError();
  // The total is taken from the stored agreement, not from the asking price of 200, so invoice and
  // payment follow whatever the database worked out.
  const total = { totalAmount: sale.total_amount, balance: sale.total_amount };
  const order = { businessUid: folake.id, clientUid: ada.id, marketAgreementId: id, ...total };
  const reference = await sendInvoice(folake, await folake.upsertBrovikOrder(`BM-${id}`, order));
  await payInvoice(ada, reference, sale.total_amount);
  const film = (person: Person, kind: string) =>
    takeFilm(person, kind, { market_agreement_id: id });
  const packaging_evidence_id = await film(folake, 'tb_original_packaging_video');
  // One update per stage, awaited in turn, so the sale passes through `packaged` before
  // `in_transit`. Both carry the same film.
  for (const fulfilment_status of ['packaged', 'in_transit']) {
    await sales().update({ fulfilment_status, packaging_evidence_id }).eq('id', id).throwOnError();
  }
  await ada.client
    .rpc('brovik_confirm_market_receipt', {
      p_agreement_id: id,
      p_evidence_id: await film(ada, 'ic_receipt_opening_video'),
      p_receipt_at: new Date(),
    })
    .throwOnError();
  return id;
}

/**
 * Asks the catalogue instead of listing columns by hand, so a column added later is tried as well.
 * System columns have numbers below 1, and dropped ones remain in the catalogue, hence both
 * conditions. The order makes the result stable.
 */
const writtenColumns = `
  select attname as name, format_type(atttypid, null) as type from pg_attribute
  where attrelid = $1::regclass and attnum > 0 and not attisdropped
    and has_column_privilege('anon', attrelid, attnum, 'update')
  order by name`;

/**
 * Several values for each type, because the stored value may happen to equal one of them, and a
 * constraint may refuse one and accept another. A type that is missing here is tried with null
 * only.
 */
const othersByType: Record<string, string[]> = {
  text: ['another', 'pending', 'draft', 'cancelled'],
  numeric: ['0', '7'],
  integer: ['0', '7'],
  bigint: ['0', '7'],
  boolean: ['true', 'false'],
  jsonb: ['{}', '[]', '{"another": 1}', '[{"another": 1}]'],
  'timestamp with time zone': ['2001-01-01'],
};

/**
 * The expected names for each record, in alphabetical order with spaces between, just as
 * `whatChanges` joins them. The comparison is exact: a column that becomes changeable fails the
 * test, and so does one that stops being so.
 */
const stillChanging = {
  order: 'notifications payload timeline updated_at_ms',
  invoice: '',
  'request, by the tailor': 'business_note',
  'request, by the client': '',
  sale: '',
};

/** The columns that this phone can still change or empty. Nothing of it lasts. */
async function whatChanges(
  connection: Connection,
  { token }: Person,
  table: string,
  id: unknown,
): Promise<string> {
  const columns = await connection.query<{ name: string; type: string }>(writtenColumns, [table]);
  const headers = escapeLiteral(JSON.stringify({ 'x-orvanta-session': token }));
  const changing = new Set<string>();
  for (const { name, type } of columns.rows) {
    for (const value of [null, ...(othersByType[type] ?? [])]) {
      // Each value gets its own transaction. The old value is copied before the role changes,
      // while the connection still has its own rights. `set local` and the temporary table both
      // end with the rollback. A query with parameters can't hold several statements, which is why
      // the id and the headers are escaped into the text.
      await connection.query(`
        begin;
        create temporary table before on commit drop as
          select "${name}"::text as value from ${table} where id = ${escapeLiteral(String(id))};
        set local role anon;
        set local request.headers = ${headers}`);
      const change = `update ${table} set "${name}" = $1 where id = $2`;
      // A refused update is an expected outcome, so it becomes false instead of failing the test.
      const isTaken = await connection.query(change, [value, id]).then(
        () => true,
        () => false,
      );
      // After an error, PostgreSQL accepts nothing but the end of the transaction, so the
      // comparison runs only if the update went through. Resetting the role first keeps the
      // comparison independent of what `anon` may read.
      if (isTaken) {
        await connection.query('reset role');
        // An accepted update may still have changed nothing, for example when it matched no row.
        // `is distinct from` also notices a change from or to null, where `<>` would yield null.
        const compare = `select from before, ${table} now
          where id = $1 and value is distinct from now."${name}"::text`;
        if ((await connection.query(compare, [id])).rowCount) changing.add(name);
      }
      await connection.query('rollback');
    }
  }
  return [...changing].join(' ');
}

test('of what is paid and received, little can still change', async () => {
  const [folake, ada] = [await openBusiness('Folake Couture'), await openClient('Ada Obi')];
  // The order's 89,385 leave 615 of this for the sale, whose listing asks 200.
  await openWallet(ada, 90_000);
  const order = await finishOrder(ada, folake);
  const sale = await finishSale(ada, folake);
  await withClient(process.env.TEST_SERVER_DATABASE ?? '', async (connection) => {
    // The person decides whose session is used. The request is tried from both sides, since tailor
    // and client may change different columns of it.
    const changing = (person: Person, table: string, id: unknown) =>
      whatChanges(connection, person, table, id);
    expect({
      order: await changing(folake, 'brovik_orders', order.id),
      invoice: await changing(folake, 'brovik_invoices', `PI-${order.id}`),
      'request, by the tailor': await changing(folake, 'brovik_job_requests', order.jobRequestId),
      'request, by the client': await changing(ada, 'brovik_job_requests', order.jobRequestId),
      sale: await changing(folake, 'brovik_market_agreements', sale),
    }).toEqual(stillChanging);
  });
});
