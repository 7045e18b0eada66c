/*
 * Follows bills from the agreed order to the payment, and checks that order, invoice and
 * receivable tell the same story when things are cancelled, deleted, repeated or done at once. One
 * business and one client with a wallet are opened for all tests, so money and bills carry over
 * from one test to the next. Usually an order is agreed on, its invoice is sent, and the reference
 * that comes back is what the client pays with. After each test checkBills goes over the bills of
 * the business once more.
 */
import type { BrovikOrder } from '@/areas/brovik/records/work/orders';
import {
  agreeOnOrder,
  checkBills,
  openWallet,
  payInvoice,
  sendInvoice,
  writeInvoice,
} from '../../../testing/paidWork';
import { runDevAction } from '../../../testing/server';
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
  // The first test spends 89,385 of this, too much for a second bill of that size. Tests that pay
  // such a bill therefore make a deposit of their own.
  await openWallet(ada, 100_000);
});

afterEach(() => checkBills(folake));

test('a bill is cancelled, reopened and paid with its order, whatever old copy comes later', async () => {
  const order = await agreeOnOrder(ada, folake);
  const reference = await sendInvoice(folake, order);
  const id = `PI-${order.id}`;
  // Does more than read: it fetches the client's invoices, then lets the business write an
  // outdated copy with a balance of 1, and expects the stored row to equal what was fetched
  // before. Fetching has to come first, or there would be nothing to compare with. Each call below
  // thus tests one state against an old copy.
  const bill = async () => {
    const invoices = await ada.listClientProformaInvoices(ada.id);
    const old = { lifecycle_status: 'created', delivery_status: 'draft', balance: 1 };
    const stored = await writeInvoice(folake, order.id, old);
    await checkBills(folake);
    // A missing invoice gives undefined for both values, which then fails the comparison instead
    // of throwing here.
    const { balance, status } = invoices.find((invoice) => invoice.id === id) ?? {};
    expect(stored).toMatchObject({ balance, lifecycle_status: status });
    return { balance, status };
  };
  const open = { balance: 89_385, status: 'sent_awaiting_payment' };
  expect(await bill()).toEqual(open);
  // Cancelling the order brings the balance to 0 without any payment, and the reference the client
  // already holds is refused.
  await folake.upsertOrder({ ...order, status: 'cancelled' });
  expect(await bill()).toEqual({ balance: 0, status: 'cancelled' });
  await expect(payInvoice(ada, reference, 89_385)).rejects.toThrow('have to be paid any more');
  // Reopening restores the full 89,385. This copy is kept, because it dates from before the
  // payment and is sent again at the end.
  const reopened = await folake.upsertOrder({ ...order, status: 'in_progress' });
  expect(await bill()).toEqual(open);

  // The client still owes what they have removed from their list.
  await ada.deleteBrovikOrder(order.id);
  expect(await bill()).toEqual(open);
  // Gone from the client's view, though the bill stays open. Paying it brings back both the order
  // and its request, as the next expectations show.
  expect(await ada.getOrder(order.id)).toBeNull();
  await payInvoice(ada, reference, 89_385);
  expect(await bill()).toEqual({ balance: 0, status: 'paid_funds_governed' });
  const paid = { paidAmount: 89_385, balance: 0, paymentStatus: 'paid' };
  expect(await ada.getOrder(order.id)).toMatchObject(paid);
  expect(await ada.listSentJobRequests(ada.id)).toMatchObject([{ id: order.jobRequestId }]);
  // The old copy may move the order to ready, but its unpaid amounts are not taken over.
  expect(await folake.upsertOrder({ ...reopened, status: 'ready' })).toMatchObject(paid);
});

test('an order that was deleted and taken again gets a bill that can be paid', async () => {
  await runDevAction('wallet/deposit', ada.id, '89385');
  const order = await agreeOnOrder(ada, folake);
  await sendInvoice(folake, order);
  const request = async () => {
    const [row] = await rowsOf(ada, 'brovik_job_requests', { id: order.jobRequestId });
    return row?.workflow_stage;
  };
  await folake.deleteBrovikOrder(order.id);
  expect(await request()).toBe('rejected');
  // Keeps the id but gets a later creation time, which marks it as a new order and not as a late
  // copy of the deleted one. With 9,385 already paid, 80,000 of the 89,385 remain.
  const again = { ...order, createdAt: Date.now() + 1000, depositPaid: 9_385, paidAmount: 9_385 };
  await folake.upsertBrovikOrder(order.id, again);
  expect(await request()).toBe('technical_confirmed');
  // The bill starts over as created, so it has to be sent again before it can be paid.
  expect(await folake.listBusinessProformaInvoices(folake.id)).toContainEqual(
    expect.objectContaining({ orderId: order.id, status: 'created', balance: 80_000 }),
  );
  await payInvoice(ada, await sendInvoice(folake, order), 80_000);
});

test('an invoice that was paid counts as sent, also if its business never got to note that', async () => {
  await runDevAction('wallet/deposit', ada.id, '89385');
  const order = await agreeOnOrder(ada, folake);
  const id = `PI-${order.id}`;
  // Registers the receivable by hand instead of through sendInvoice, and then marks only the
  // receivable as sent. The invoice itself isn't told, as if the phone had stopped halfway.
  const registered = { p_reference: id, p_payload: { invoice_id: id, order_id: order.id } };
  await folake.client.rpc('cofra_upsert_brovik_receivable', registered).throwOnError();
  const receivables = folake.client.from('cofra_receivables');
  const sent = { status: 'sent_awaiting_payment' };
  await receivables.update(sent).eq('invoice_id', id).throwOnError();
  await payInvoice(ada, id, 89_385);
  // Both sides have to see it as sent, since each has a list of its own.
  for (const invoices of [
    await ada.listClientProformaInvoices(ada.id),
    await folake.listBusinessProformaInvoices(folake.id),
  ]) {
    expect(invoices).toContainEqual(expect.objectContaining({ id, deliveryStatus: 'sent' }));
  }
});

test('whoever cancels, deletes or pays at the same moment: one of them is refused', async () => {
  // Functions, so that each change starts only when the payment is about to start too.
  const meanwhile: ((order: BrovikOrder) => Promise<unknown>)[] = [
    (order) => folake.upsertOrder({ ...order, status: 'cancelled' }),
    ({ id }) => folake.deleteBrovikOrder(id),
  ];
  for (const change of meanwhile) {
    await runDevAction('wallet/deposit', ada.id, '89385');
    const order = await agreeOnOrder(ada, folake);
    const reference = await sendInvoice(folake, order);
    // The amount is in kobo here: 89,385 times 100 is 8,938,500. The PIN is confirmed beforehand,
    // so that only the payment itself competes with the change.
    const permit = { p_pin: '1234', p_reference: reference, p_amount: 89_385_00 };
    await ada.client.rpc('cofra_confirm_pin', permit).throwOnError();
    const payment = { p_client_uid: ada.id, p_cofra_reference: reference };
    // Nothing is sent yet: the request goes out when the promise is waited for, in allSettled.
    // Without throwOnError a refused payment would count as fulfilled.
    const pay = ada.client.rpc('cofra_pay_brovik_receivable', payment).throwOnError();
    const outcomes = await Promise.allSettled([pay, change(order)]);
    // Either may win, hence the sorting. Two fulfilled would mean a paid bill on a cancelled or
    // deleted order.
    expect(outcomes.map(({ status }) => status).sort()).toEqual(['fulfilled', 'rejected']);
    // Checked inside the loop as well, because afterEach runs only once both rounds are over.
    await checkBills(folake);
  }
});

test('no copy of a bill keeps a part of a kobo', async () => {
  // Exactly, 1000 + 75.019 - 100.005 would leave 975.014, which is no whole number of kobo. The
  // test expects nothing itself and relies on checkBills after it.
  const amounts = { subtotal: 1000, vatAmount: 75.019, depositPaid: 100.005 };
  await sendInvoice(folake, await agreeOnOrder(ada, folake, amounts));
});

test('who leaves Orvanta still owes their orders, and pays in cash', async () => {
  const bola = await openClient('Bola Ige');
  await shakeHands(bola, folake);
  const orders = () => folake.client.from('brovik_orders');
  const idOf = (name: string) => `BM-${name}-${bola.id}`;
  // One order is open, one delivered, and one is cancelled before the account goes and reopened
  // after, so its balance has to be restored without a client.
  const statuses = { open: 'pending', over: 'delivered', reopened: 'pending' };
  for (const [name, status] of Object.entries(statuses)) {
    const price = { subtotal: 1000, applyVat: true, clientName: 'Bola Ige' };
    const id = idOf(name);
    await folake.upsertBrovikOrder(id, { businessUid: folake.id, status, ...price });
    const invited = { p_order_id: id, p_client_uid: bola.id };
    await folake.client.rpc('brovik_send_invoice', invited).throwOnError();
  }
  const become = (status: string) =>
    orders().update({ status }).eq('id', idOf('reopened')).throwOnError();
  await become('cancelled');
  await bola.client.from('ov_users').delete().eq('id', bola.id).throwOnError();
  await become('in_progress');
  const bills = async () => {
    const all = await folake.listBusinessProformaInvoices(folake.id);
    // The uid is gone by then, so the name has to pick them out from the client's other bills at
    // this business. An earlier test that bills somebody of the same name would spoil the count of
    // three.
    return all.filter(({ clientName }) => clientName === 'Bola Ige');
  };
  // With VAT, 1000 becomes 1075. All three are owed in full, the delivered one too.
  const owed = { clientUid: '', status: 'sent_awaiting_payment', balance: 1075 };
  expect(await bills()).toMatchObject([owed, owed, owed]);
  for (const { orderId } of await bills()) {
    // Cash is entered as a deposit that covers the whole price, 1075 - 1075 = 0.
    await orders().update({ deposit_paid: 1075 }).eq('id', orderId).throwOnError();
  }
  expect(await bills()).toMatchObject([{ balance: 0 }, { balance: 0 }, { balance: 0 }]);
});

test('who joins Orvanta after paying everything in cash leaves their order free to go on', async () => {
  const bola = await openClient('Bola Ige');
  await shakeHands(bola, folake);
  const price = { subtotal: 1000, applyVat: true, depositPaid: 1075, clientName: 'Bola Ige' };
  // Written without a clientUid. The client comes in only with the invoice, when nothing is left
  // to pay.
  const order = await folake.upsertBrovikOrder(`BM-${bola.id}`, { status: 'pending', ...price });
  const invited = { p_order_id: order.id, p_client_uid: bola.id };
  await folake.client.rpc('brovik_send_invoice', invited).throwOnError();
  expect(await folake.changeBrovikOrder(order, { status: 'in_progress' })).toMatchObject({
    ...{ status: 'in_progress', clientUid: bola.id, balance: 0 },
  });
});
