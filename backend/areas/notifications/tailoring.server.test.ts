/*
 * Follows one order between a business and its client from handshake to refund, and checks the
 * push texts both get at each step. Every step runs through a helper that adds the expected lines
 * to one shared list and compares it with everything both phones have received so far. The steps
 * build on each other and have to stay in this order. Since the whole history is compared, a push
 * that comes twice, or one that nobody expected, fails the test at that step or a later one.
 */
import type { Fields } from '@/base/fields';
import { takeFilm } from '../../testing/films';
import { losingAnswers } from '../../testing/losingAnswers';
import { agreeOnOrder, openWallet, payInvoice, sendInvoice } from '../../testing/paidWork';
import { pushesTo, runDevAction } from '../../testing/server';
import { untilSo } from '../../testing/waiting';
import {
  type Business,
  type Client,
  openBusiness,
  openClient,
  rowsOf,
  shakeHands,
} from '../../testing/workshops';

let folake: Business;
let ada: Client;

/** What the two have read, the oldest first. */
const read: string[] = [];

/**
 * Puts the reader's name in front, so that a push that reaches the wrong side doesn't match.
 */
async function newsOf({ id, name }: Client) {
  return (await pushesTo({ id })).map(({ title, body }) => `${name}: ${title} · ${body}`);
}

/** Takes a step, of which both hear this. */
async function after<Result>(step: PromiseLike<Result>, ...told: string[]): Promise<Result> {
  const result = await step;
  read.push(...told);
  // Sorted, because the two phones' lists are joined and the order of arrival between them is
  // unknown.
  const all = async () => [...(await newsOf(folake)), ...(await newsOf(ada))].sort();
  // Waits for the total, such as five lines after two from the handshake and three from the order.
  // Running out of time is ignored here, so that the comparison below fails instead and shows
  // which lines differ.
  await untilSo(async () => (await all()).length >= read.length).catch(() => {});
  expect(await all()).toEqual([...read].sort());
  return result;
}

test('both sides of an order hear of each step, once, whoever has missed an answer', async () => {
  [folake, ada] = [await openBusiness('Folake Couture'), await openClient('Ada Obi')];
  await after(
    shakeHands(ada, folake),
    'Folake Couture: New Handshake Request · Ada Obi sent you a handshake request.',
    'Ada Obi: Handshake Accepted · Folake Couture accepted your handshake.',
  );
  const order = await after(
    agreeOnOrder(ada, folake, { garmentType: 'Agbada' }),
    'Folake Couture: New Incoming Job · Ada Obi sent a request: a garment.',
    'Ada Obi: Tailor Sent Job Terms · Folake Couture sent pricing and withdrawal terms for your approval.',
    'Folake Couture: Terms Approved · Ada Obi approved your terms.',
  );
  // The number is given when the invoice is stored, so the expected texts have to read it from
  // there.
  const { serial_no: number } = (
    await rowsOf(folake, 'brovik_invoices', { order_id: order?.id })
  )[0]!;
  const invoice = `Ada Obi: New Proforma Invoice · Folake Couture sent you Proforma Invoice ${number}: ₦89,385.`;
  const reference = await after(sendInvoice(folake, order!), invoice);
  // Sent once more.
  await after(sendInvoice(folake, order!), invoice);
  await openWallet(ada, 89_385);
  await after(
    payInvoice(ada, reference, 89_385),
    `Folake Couture: Cofra Payment Received · Payment of ₦89,385 received for ${number}.`,
  );
  // Reads the order afresh each time, so that a change is laid over what earlier steps have stored
  // and doesn't undo it.
  const change = async (changes: Fields) => {
    const stored = await folake.getOrder(String(order?.id));
    return folake.upsertOrder({ ...stored, ...changes });
  };
  // The business's phone doesn't hear that it has worked.
  const lost = losingAnswers(/brovik_orders/, () => change({ status: 'ready' }));
  // The change is stored although its answer is lost, so the client hears of it. The error is
  // swallowed, as only the news matters here.
  await after(
    lost.catch(() => null),
    'Ada Obi: Order Ready · Your Agbada is ready at Folake Couture.',
  );
  // The business tries again, as a phone would after a missed answer. The order is ready already,
  // so nobody is told a second time.
  await after(change({ status: 'ready' }));
  const film = { order_id: order?.id };
  const packagingEvidenceId = await takeFilm(folake, 'tb_original_packaging_video', film);
  await after(
    change({ packagingEvidenceId, handoverStatus: 'dispatched' }),
    'Ada Obi: Order On Its Way · Folake Couture has sent your Agbada. Once you have it, “Confirm Receipt” lets the tailor have the money.',
  );
  const receipt = {
    p_order_id: order?.id,
    p_evidence_id: await takeFilm(ada, 'ic_receipt_opening_video', film),
    p_receipt_at: null,
  };
  await after(
    ada.client.rpc('brovik_confirm_order_receipt', receipt).throwOnError(),
    'Folake Couture: Money In Your Wallet · ₦83,000 for Agbada, Ada Obi, is in your Cofra wallet now.',
  );
  // It was altered, and goes to her once more.
  await after(change({ status: 'in_progress' }));
  await after(
    change({ status: 'ready' }),
    'Ada Obi: Order Ready · Your Agbada is ready at Folake Couture.',
  );
  // The receipt was confirmed earlier, so this time the text leaves out the sentence about
  // confirming it.
  await after(
    change({ packagingEvidenceId, handoverStatus: 'dispatched' }),
    'Ada Obi: Order On Its Way · Folake Couture has sent your Agbada.',
  );
  const [due] = await rowsOf(ada, 'cofra_receivables', { cofra_reference: reference });
  await after(
    runDevAction('heldMoney/refund', `${due?.id}/1`, '1000'),
    'Ada Obi: Your Money Is Back · ₦1,000 from Folake Couture for Agbada is in your Cofra wallet.',
    'Folake Couture: Payment Given Back · ₦1,000 that Ada Obi had paid for Agbada went back to them.',
  );
  // The client's stored item is worded differently from the push, and points back to the order by
  // its id.
  const [ready] = await rowsOf(ada, 'items', { type: 'order_ready' });
  expect(ready).toMatchObject({
    message: `${order?.serialNo} for Ada Obi is ready for pickup or delivery.`,
    sourceId: order?.id,
    priority: 'high',
  });
});
