/*
 * Tries to get past the rules on orders, bills, pictures and sales by writing to the tables
 * directly or by sending forged fields, and checks what the database then holds. One business and
 * one client, who have shaken hands, are shared by the tests; further people are opened where a
 * test needs them. Some forbidden writes return an error and others are quietly corrected, so many
 * tests read the row back instead of trusting the answer to the write.
 */
import type { Fields } from '@/base/fields';
import { takeFilm } from '../../../testing/films';
import { agreeOnOrder, checkBills, sendInvoice, writeInvoice } from '../../../testing/paidWork';
import type { Person } from '../../../testing/server';
import {
  type Business,
  type Client,
  openBusiness,
  openClient,
  rowsOf,
  shakeHands,
} from '../../../testing/workshops';

let folake: Business;
let ada: Client;

beforeAll(async () => {
  [folake, ada] = [await openBusiness('Folake Couture'), await openClient('Ada Obi')];
  await shakeHands(ada, folake);
});

// Runs after each test, so the orders and payments that a test leaves behind are checked as well.
afterEach(() => checkBills(folake));

/** Past the app. Returns the refusal. */
async function change(table: string, id: unknown, changes: Fields) {
  const { error } = await folake.client.from(table).update(changes).eq('id', id);
  return error?.message;
}

const billOf = async ({ id }: Fields) =>
  (await rowsOf(folake, 'cofra_receivables', { order_id: id }))[0];

// The first two cases have a sum above zero, 100,000 and 100, so checking the total alone would
// let them through. In the third, a deposit of -500 would raise what is owed from 1,000 to 1,500.
test('amounts below zero are refused: the platform would pay for them', async () => {
  const order = { businessUid: folake.id, serialNo: 'BM-0', status: 'pending', clientName: 'Ada' };
  for (const amounts of [
    { subtotal: -1_000_000, fabricCost: 1_100_000 },
    { subtotal: 1000, fabricCost: -900 },
    { subtotal: 1000, depositPaid: -500 },
  ]) {
    const written = folake.upsertBrovikOrder(`BM-${folake.id}-0`, { ...order, ...amounts });
    await expect(written).rejects.toThrow('below zero');
  }
});

test('a business bills no more than was approved, with the tax and charges of the office', async () => {
  // The forged policy is tried twice, while the order is made and by a direct write. The answer to
  // that write is ignored, since the bill at the end shows which policy counted.
  const forged = { policyVersion: 0, vatPercent: -130 };
  const order = await agreeOnOrder(ada, folake, { policySnapshot: forged });
  await change('brovik_orders', order.id, {
    policy_snapshot: forged,
    payload: { changedFields: [] },
  });
  // One naira above the approved 45,000 is already too much.
  expect(await change('brovik_orders', order.id, { subtotal: 45_001 })).toMatch(
    'approved ₦45,000 for the work',
  );
  // NaN is sent as text because JSON has no such number. PostgreSQL sorts it above all other
  // numerics, so a check for amounts below zero wouldn't stop it.
  for (const name of ['subtotal', 'fabric_cost', 'deposit_paid']) {
    expect(await change('brovik_orders', order.id, { [name]: 'NaN' })).toMatch('that large');
  }
  await sendInvoice(folake, order);
  // The tax is 7.5% of 45,000, which is 3,375. The forged -130% would have made it -58,500.
  expect(await billOf(order)).toMatchObject({ vat_amount: 3_375, balance: 89_385 });
});

test('one order at a time bills a request', async () => {
  const order = await agreeOnOrder(ada, folake);
  const id = `${order.id}-again`;
  // The copy keeps the request of the first order and differs in its id and serial number, so the
  // request is what makes them collide.
  const bill = () => folake.upsertOrder({ ...order, id, orderId: id, serialNo: 'BM-2' });
  await expect(bill()).rejects.toThrow('another order for this request');
  // Cancelling the first order frees the request for the second. Reopening the first would then
  // give the request two live orders, so that is refused too.
  await folake.upsertOrder({ ...order, status: 'cancelled' });
  await bill();
  const reopened = { ...order, status: 'in_progress' };
  await expect(folake.upsertOrder(reopened)).rejects.toThrow('another order for this request');
});

// The same order is billed twice, as a draft and as pending, so its status alone explains the
// different outcome.
test('nobody pays for a draft, which its business could delete', async () => {
  const order = await agreeOnOrder(ada, folake, { status: 'draft' });
  await expect(sendInvoice(folake, order)).rejects.toThrow('Open this order');
  await change('brovik_orders', order.id, { status: 'pending' });
  await sendInvoice(folake, order);
  expect(await billOf(order)).toMatchObject({ status: 'sent_awaiting_payment' });
});

// The receipt needs a film from each side: the business films the packaging before dispatch, and
// the client films the opening before confirming.
test('a receipt counts for what its client has got, and for nothing that the order becomes', async () => {
  const bola = await openClient('Bola Ade');
  await shakeHands(bola, folake);
  const sides = { businessUid: folake.id, clientUid: bola.id };
  const id = `BM-RECEIVED-${bola.id}`;
  const job = await folake.upsertBrovikOrder(id, { ...sides, subtotal: 100, status: 'ready' });
  const film = (person: Person, kind: string) => takeFilm(person, kind, { order_id: id });
  const packagingEvidenceId = await film(folake, 'tb_original_packaging_video');
  await folake.upsertOrder({ ...job, packagingEvidenceId, handoverStatus: 'dispatched' });
  const receipt = {
    p_order_id: id,
    p_evidence_id: await film(bola, 'ic_receipt_opening_video'),
    p_receipt_at: null,
  };
  await bola.client.rpc('brovik_confirm_order_receipt', receipt).throwOnError();
  // Four writes after the receipt try to swap the client, raise the price from 100 to 90,000, and
  // empty or reset the status. Their answers are ignored; what counts is that the order read
  // afterwards is unchanged.
  await change('brovik_orders', id, { client_uid: ada.id });
  await change('brovik_orders', id, { subtotal: 90_000 });
  await change('brovik_orders', id, { status: null });
  await change('brovik_orders', id, { status: 'draft' });
  const received = (await folake.getOrder(id))!;
  expect(received).toMatchObject({ status: 'delivered', clientUid: bola.id, subtotal: 100 });
  // Reopening is allowed, but it clears the confirmation, so the old receipt doesn't vouch for the
  // new work.
  const reopened = await folake.upsertOrder({ ...received, status: 'in_progress' });
  expect(reopened).toMatchObject({ status: 'in_progress', receiptConfirmedAt: null });
});

// The picture is first stored properly, in its sender's own folder and without an order. Only the
// later updates are forbidden, so this covers a way in that checks on insert alone would leave
// open.
test('nobody moves a picture into the order of somebody else', async () => {
  const order = await agreeOnOrder(ada, folake);
  const musa = await openBusiness('Arewa Stitches');
  const path = `brovik-request-prepared/${musa.id}/style.jpg`;
  await musa.client.storage.from('chat-media').upload(path, 'Red');
  const pictures = () => musa.client.from('brovik_relay_attachments');
  const picture = { storage_bucket: 'chat-media', storage_path: path, sender_uid: musa.id };
  await pictures()
    .insert({ ...picture, attachment_type: 'style_image' })
    .throwOnError();
  const move = async (changes: Fields) =>
    (await pictures().update(changes).eq('storage_path', path)).error?.message;
  expect(await move({ order_id: order.id })).toMatch('add pictures to it');
  expect(await move({ receiver_uid: folake.id })).toMatch('row-level security');
});

test('keys stay, and a bill that was sent can’t be undone', async () => {
  const [order, other] = [await agreeOnOrder(ada, folake), await agreeOnOrder(ada, folake)];
  await sendInvoice(folake, order);
  const musa = await openBusiness('Arewa Stitches');
  await expect(writeInvoice(musa, order.id, { delivery_status: 'sent' })).rejects.toThrow(
    'order of this invoice does not exist',
  );
  // A key that changed would cut a record off from the rows that refer to it, so even the business
  // that owns these records can't rename them.
  const records = [
    ['brovik_orders', order.id],
    ['brovik_invoices', `PI-${order.id}`],
    ['brovik_business_handshakes', `BHI-${folake.shopId}-${ada.id}`],
  ] as const;
  for (const [table, id] of records) {
    expect(await change(table, id, { id: 'new' })).toMatch('permission denied');
  }
  const moved = change('brovik_invoices', `PI-${order.id}`, { order_id: other.id });
  expect(await moved).toMatch('permission denied');
  // No error comes back here, yet the order stays pending: the write is accepted and the status
  // kept.
  expect(await change('brovik_orders', order.id, { status: 'draft' })).toBeUndefined();
  expect(await folake.getOrder(order.id)).toMatchObject({ status: 'pending' });
  const deposit = (paid: number) => ({
    paid_amount: paid,
    deposit_paid: paid,
    balance: 89_385 - paid,
  });
  // The deposit brings the bill from 89,385 down to 80,000. Setting it back to 0 doesn't raise the
  // bill again.
  await change('brovik_orders', order.id, deposit(9_385));
  await change('brovik_orders', order.id, deposit(0));
  expect(await billOf(order)).toMatchObject({ balance: 80_000 });

  const report = { p_transaction_type: 'order', p_transaction_id: order.id, p_reason: 'late' };
  const words = { p_requested_outcome: 'refund', p_description: 'It is late.' };
  await ada.client.rpc('brovik_create_dispute_case', { ...report, ...words }).throwOnError();
  await expect(folake.deleteBrovikOrder(order.id)).rejects.toThrow('an open case');
});

// The buyer comes from the sale and not from the order that the business writes. Each order here
// names Bola as its client, although Ada made the request.
test('a sale has one order, which is its buyer’s', async () => {
  const listing = { id: `MKT-${folake.id}`, sellerUid: folake.id, title: 'Gown', quantity: 1 };
  const price = { pricingMode: 'fixed', askingPrice: 200 };
  await folake.upsertMarketListing({ ...listing, metadata: price });
  const wish = { requestKind: 'market_purchase', marketListingId: listing.id };
  await ada.upsertBrovikJobRequest('MREQ-1', {
    senderUid: ada.id,
    receiverUid: folake.id,
    ...wish,
  });
  const sale = { id: 'MAG-1', request_id: 'MREQ-1', listing_id: listing.id, buyer_uid: ada.id };
  const sales = folake.client.from('brovik_market_agreements');
  await sales.insert({ ...sale, seller_uid: folake.id }).throwOnError();
  const bola = await openClient('Bola Ade');
  await shakeHands(bola, folake);
  const order = { businessUid: folake.id, clientUid: bola.id, status: 'pending' };
  const ofSale = { ...order, marketAgreementId: sale.id };
  const [first, ordinary] = [`BM-${ada.id}`, `BM-${bola.id}`];
  expect(await folake.upsertBrovikOrder(first, ofSale)).toMatchObject({ clientUid: ada.id });
  await expect(folake.upsertBrovikOrder(`${first}-again`, ofSale)).rejects.toThrow('another order');
  // It is paid for in Cofra only.
  await change('brovik_orders', first, { deposit_paid: 200 });
  // Had the 200 counted, the balance would be 10. It stays at 210, with nothing paid.
  expect(await folake.getOrder(first)).toMatchObject({ paidAmount: 0, balance: 210 });
  await folake.upsertBrovikOrder(ordinary, { ...order, serialNo: 'BM-2' });
  // An ordinary order can't take the id of a sale either. Linking an existing order to the sale
  // gives no error, but the link isn't stored.
  await expect(folake.upsertBrovikOrder(sale.id, order)).rejects.toThrow('belongs to a sale');
  const stored = await folake.upsertBrovikOrder(ordinary, ofSale);
  expect(stored.marketAgreementId).toBeNull();
});
