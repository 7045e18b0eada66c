/*
 * Checks what the server accepts when orders are written, by the business, by the client and from
 * copies that are out of date. Most tests take a fresh order, change it, and then send the first
 * copy again to see which fields give way and which stay. Business and client are shared by all
 * tests and have shaken hands, without which the orders for this client would be refused. Some
 * states that a phone may not set, such as a payment or a receipt, are written as the server.
 */
import type { Fields } from '@/base/fields';
import { takeFilm } from '../../../testing/films';
import { writeInvoice } from '../../../testing/paidWork';
import {
  type Business,
  type Client,
  changeAsServer,
  openBusiness,
  openClient,
  shakeHands,
} from '../../../testing/workshops';

let folake: Business;
let ada: Client;

beforeAll(async () => {
  [folake, ada] = [await openBusiness('Folake Couture'), await openClient('Ada Obi')];
  await shakeHands(ada, folake);
});

/**
 * Counts the orders taken, so that each gets an id of its own although all tests share one
 * business.
 */
let taken = 0;

/**
 * Writes a pending order for the shared client and returns the stored one. Fields in more come
 * last and so replace the defaults. The serial numbers lie a thousand apart, BM-481000 and then
 * BM-482000, which leaves room when a number is moved up by one.
 */
function take(more: Fields = {}) {
  taken += 1;
  const id = `BM-${folake.id}-${taken}`;
  const order = {
    serialNo: `BM-48${taken}000`,
    status: 'pending',
    subtotal: 90_000,
    clientUid: ada.id,
  };
  return folake.upsertBrovikOrder(id, { businessUid: folake.id, ...order, ...more });
}

/**
 * One string serves as id, text and time, so note 2 is later than note 1.
 */
const note = (id: string) => ({ id, note: id, createdAt: Number(id) });

test('an old copy takes back neither notes, status nor client, and no number is given twice', async () => {
  const order = await take({ serialNo: 'BM-000099' });
  // The number is taken, so the next one is given: 99 becomes 100, with its leading zeros kept.
  expect(await take({ serialNo: 'BM-000099' })).toMatchObject({ serialNo: 'BM-000100' });
  const timeline = [{ id: 'TL-1', type: 'status_update', status: 'sewing', createdAt: 1 }];
  await folake.upsertOrder({
    ...order,
    productionNotes: [note('1')],
    status: 'sewing',
    timeline,
  });
  // Built from the first copy, so it is still pending, knows only note 2 and names the wrong
  // client. Just the note is new, and it is added to the one that is there.
  const fromTablet = { ...order, productionNotes: [note('2')], clientUid: folake.id };
  expect(await folake.upsertOrder(fromTablet)).toMatchObject({
    status: 'sewing',
    productionNotes: [note('1'), note('2')],
    clientUid: ada.id,
  });
  expect(await ada.listOrdersForClient(ada.id)).toContainEqual(
    expect.objectContaining({ id: order.id }),
  );
});

// The text is put into the name of the test, and the number is how many milliseconds the phone's
// clock is off. Both ways must give the same result, so the server can't go by its own clock.
test.each([
  ['', 0],
  [', from a phone that is a day ahead', 86_400_000],
  [', from one that is a day behind', -86_400_000],
])(
  'an order that comes again after its deletion is refused, a new one isn’t%s',
  async (_, ahead) => {
    const fields = {
      id: `BM-AGAIN-${ahead}`,
      businessUid: folake.id,
      createdAt: Date.now() + ahead,
    };
    await folake.upsertBrovikOrder(fields.id, fields);
    await folake.deleteBrovikOrder(fields.id);
    // The same creation time as the deleted order, so this is the old one coming back.
    const again = folake.upsertBrovikOrder(fields.id, { ...fields, changedFields: ['id'] });
    await expect(again).rejects.toThrow('deleted on another phone');
    // A single millisecond later makes it a new order under the same id, even if that time lies a
    // day before the deletion.
    const later = { ...fields, createdAt: fields.createdAt + 1, changedFields: ['id'] };
    expect(await folake.upsertBrovikOrder(fields.id, later)).toMatchObject({ id: fields.id });
  },
);

test('a change that comes again takes nothing back, and one of a deleted order is refused', async () => {
  const order = await take();
  const timeline = [{ id: 'TL-1', type: 'status_update', status: 'sewing', createdAt: 1 }];
  // Sends exactly the same change each time, with the same timeline id, like a phone that got no
  // answer and tries again.
  const sew = () => folake.changeBrovikOrder(order, { status: 'sewing', timeline });
  await sew();
  await folake.changeBrovikOrder(order, { status: 'fitting' });
  // The repeated change is recognised: the status stays at fitting and the timeline keeps its one
  // entry.
  expect(await sew()).toMatchObject({ status: 'fitting', timeline });
  await folake.deleteBrovikOrder(order.id);
  await expect(sew()).rejects.toThrow('deleted on another phone');
  // Older phones write all of it.
  await expect(folake.upsertOrder(order)).rejects.toThrow('deleted on another phone');
});

test('a status can be written without the rest of its order', async () => {
  const order = await take();
  // Writes the column directly, without the other fields. Reading the order afterwards has to show
  // the column's value and not an older one.
  const changed = folake.client.from('brovik_orders').update({ status: 'cutting' });
  await changed.eq('id', order.id).throwOnError();
  expect(await folake.getOrder(order.id)).toMatchObject({ status: 'cutting' });
});

test('nobody cancels or deletes an order with money in it', async () => {
  const order = await take({ depositPaid: 20_000 });
  await expect(folake.upsertOrder({ ...order, status: 'cancelled' })).rejects.toThrow('paid for');
  await expect(folake.deleteBrovikOrder(order.id)).rejects.toThrow('paid for');
  // The client is refused for another reason than the business, hence the different message.
  await expect(ada.deleteBrovikOrder(order.id)).rejects.toThrow('not received it yet');
  const ready = await folake.upsertOrder({ ...order, status: 'ready' });
  // The business may get it to ready by itself, but with money in the order delivery waits for the
  // client.
  await expect(folake.upsertOrder({ ...ready, status: 'delivered' })).rejects.toThrow(
    'when its client confirms',
  );
  const unpaid = await take();
  // Without money the client may remove it, but only from their own view. The business still has
  // the order.
  await ada.deleteBrovikOrder(unpaid.id);
  expect(await ada.getOrder(unpaid.id)).toBeNull();
  expect(await folake.getOrder(unpaid.id)).not.toBeNull();
  // They have to fetch it.
  await folake.upsertOrder({ ...unpaid, status: 'ready' });
  expect(await ada.getOrder(unpaid.id)).toMatchObject({ status: 'ready' });
  // The film of the packing is made first, because its id goes into the order that is marked as
  // dispatched.
  const film = await takeFilm(folake, 'tb_original_packaging_video', { order_id: unpaid.id });
  const packed = { status: 'ready', packagingEvidenceId: film, handoverStatus: 'dispatched' };
  await folake.upsertOrder({ ...unpaid, ...packed });
  await expect(ada.deleteBrovikOrder(unpaid.id)).rejects.toThrow('on its way to you');
  // The business can still delete an unpaid order at this stage, though the client can't.
  await folake.deleteBrovikOrder(unpaid.id);
  expect(await folake.getOrder(unpaid.id)).toBeNull();
});

test('strangers get no order into their list, and nobody else reads one', async () => {
  const [musa, bola] = [await openBusiness('Arewa Stitches'), await openClient('Bola Ade')];
  await expect(take({ clientUid: bola.id })).rejects.toThrow('Connect with this client first');
  // What the business has begun alone changes nothing.
  const link = { id: 'any', recipient_uid: musa.id, status: 'pending' };
  await folake.client.from('brovik_b2b_relationships').insert(link).throwOnError();
  await expect(take({ clientUid: musa.id })).rejects.toThrow('Connect with this client first');
  const order = await take();
  expect(await musa.getOrder(order.id)).toBeNull();
  // Putting its own uid into a copy doesn't make the order belong to the other business.
  await expect(musa.upsertOrder({ ...order, businessUid: musa.id })).rejects.toThrow();
});

test('an invoice that the client has got stays sent, and keeps its price once a part is paid', async () => {
  const order = await take();
  // The invoice exists from the moment the order is taken, but the client sees nothing until it is
  // sent.
  expect(await ada.listClientProformaInvoices(ada.id)).toEqual([]);
  await writeInvoice(folake, order.id, { delivery_status: 'sent', client_visible: true });
  // Tries to take it back to a draft. The list below still shows it.
  await writeInvoice(folake, order.id, { delivery_status: 'draft', client_visible: false });
  expect(await ada.listClientProformaInvoices(ada.id)).toMatchObject([
    { orderId: order.id, totalAmount: 90_000, clientVisible: true },
  ]);
  // Nothing is paid yet, so the invoice follows the new price, although the client has it already.
  const repriced = await folake.upsertOrder({ ...order, subtotal: 80_000 });
  expect(await ada.listClientProformaInvoices(ada.id)).toMatchObject([
    { totalAmount: repriced!.totalAmount },
  ]);
  await folake.upsertOrder({ ...repriced!, depositPaid: 5000 });
  // The deposit stays at 5,000 but the subtotal drops to 1. The change is dropped without an error
  // and the earlier total stands.
  expect(await folake.upsertOrder({ ...order, depositPaid: 5000, subtotal: 1 })).toMatchObject({
    totalAmount: repriced!.totalAmount,
  });
});

test('an old copy takes back neither a payment nor the receipt', async () => {
  const order = await take();
  const payment = { id: 'PAY-1', paymentId: 'PAY-1', amount: 90_000 };
  // Sets the payment both in the columns and in the payload, so that the two agree as they would
  // after a real one.
  await changeAsServer(folake, 'brovik_orders', order.id, {
    paid_amount: 90_000,
    balance_amount: 0,
    payment_status: 'paid',
    payload: { ...order, paidAmount: 90_000, paymentStatus: 'paid', cofraPayments: [payment] },
  });
  const paid = { paidAmount: 90_000, balance: 0, paymentStatus: 'paid', cofraPayments: [payment] };
  expect(await folake.upsertOrder({ ...order, status: 'ready' })).toMatchObject(paid);

  await changeAsServer(folake, 'brovik_orders', order.id, {
    status: 'delivered',
    receipt_confirmed_at: '2027-01-01T10:00:00Z',
  });
  const kept = { status: 'delivered', receiptConfirmedAt: expect.any(String), ...paid };
  // A copy that says ready doesn't undo the delivery, whereas in_progress in the next step does
  // reopen the order. Payment and receipt survive both.
  expect(await folake.upsertOrder({ ...order, status: 'ready' })).toMatchObject(kept);
  const reopened = await folake.upsertOrder({ ...order, status: 'in_progress' });
  expect(reopened).toMatchObject({ ...kept, status: 'in_progress' });
  // Another phone doesn't know that the order was reopened.
  expect(await folake.upsertOrder({ ...order, status: 'delivered' })).toMatchObject({
    status: 'in_progress',
  });
  // The order was reopened, so it is packed again, and the film has to exist before its id can be
  // used.
  const packagingEvidenceId = await takeFilm(folake, 'tb_original_packaging_video', {
    order_id: order.id,
  });
  const ready = await folake.upsertOrder({ ...reopened, packagingEvidenceId, status: 'ready' });
  const handedOver = { ...ready, handoverStatus: 'dispatched' };
  // The copy says ready and dispatched, yet delivered is expected, because the receipt was
  // confirmed before and is still kept.
  expect(await folake.upsertOrder(handedOver)).toMatchObject(kept);
});

test('an old copy of a delivered order doesn’t take back what was paid in cash since', async () => {
  const price = { subtotal: 1000, clientName: 'Bola Ige' };
  const order = await folake.upsertBrovikOrder('BM-CASH', { status: 'delivered', ...price });
  // Only the deposit is sent. The copy in order doesn't know of it and is written back whole in
  // the next step.
  await folake.changeBrovikOrder(order, { depositPaid: 1000 });
  const paid = await folake.upsertOrder(order);
  expect(paid).toMatchObject({ depositPaid: 1000, balance: 0 });
  // A phone that hasn't heard yet that the client has joined Orvanta.
  await folake.changeBrovikOrder(paid, { clientUid: ada.id });
  // The copy used here has no client yet, but the stored order does by now. The refusal therefore
  // has to go by what is stored.
  const givenBack = folake.changeBrovikOrder(paid, { depositPaid: 0 });
  await expect(givenBack).rejects.toThrow('The client sees in Orvanta');
});

test('an order of a request is billed to its sender, by the approved terms', async () => {
  const id = `REQ-${ada.id}`;
  const request = await ada.upsertBrovikJobRequest(id, {
    senderUid: ada.id,
    receiverUid: folake.id,
  });
  // Names the business itself as the client. The order that is taken in the end has to carry the
  // sender of the request instead.
  const job = { jobRequestId: id, clientUid: folake.id, subtotal: 45_000, totalAmount: 50_625 };
  await expect(take(job)).rejects.toThrow('not approved the terms');
  // The business proposes and the client approves in a second write. Before both are done no order
  // can be taken from the request.
  const proposed = await folake.upsertBrovikJobRequest(id, {
    ...{ ...request, negotiationStatus: 'tailor_proposed', proposalVersion: 1 },
    ...{ labourAmount: 45_000, labourWithdrawalPercent: 50 },
  });
  const approved = { ...proposed, negotiationStatus: 'client_approved' };
  await ada.upsertBrovikJobRequest(id, approved);
  // One naira above the approved 45,000 is already too much.
  await expect(take({ ...job, subtotal: 45_001 })).rejects.toThrow('approved ₦45,000 for the work');
  // Asks for 100 percent, but the approved terms said 50 and those are stored.
  const order = await take({ ...job, labourWithdrawalPercent: 100 });
  expect(order).toMatchObject({ clientUid: ada.id, labourWithdrawalPercent: 50 });

  await ada.deleteBrovikOrder(order.id);
  // Removing the order has taken the request out of the client's list along with it.
  expect(await ada.listSentJobRequests(ada.id)).toEqual([]);
  // The client has to fetch it, and so gets both back.
  await folake.changeBrovikOrder(order, { status: 'ready' });
  expect(await ada.listSentJobRequests(ada.id)).toMatchObject([{ id }]);
});
