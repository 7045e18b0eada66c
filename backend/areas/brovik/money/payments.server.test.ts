/*
 * Checks what a payment does to the invoice, its order and the garment it buys. Payments are made
 * through a server call that takes the id of the payment, an amount and the id of the invoice.
 * Both tests use the same business and client, whose handshake has to come first. Afterwards the
 * business sends what it knew before the payment, which must not undo it.
 */
import type { Fields } from '@/base/fields';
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

/**
 * Returns the request without checking it. One caller adds throwOnError, the other reads the error
 * from the result.
 */
const pay = (payment: Fields) => folake.client.rpc('pay_as_server', { p_payment: payment });

test('a payment counts once in invoice and order, whatever old copy the business sends later', async () => {
  // The deposit of 10,000 is part of the price, so 90,000 - 10,000 leaves 80,000 to pay. The
  // invoice below repeats these numbers.
  const order = await folake.upsertBrovikOrder(`BM-${folake.id}`, {
    ...{ businessUid: folake.id, clientUid: ada.id, status: 'pending' },
    ...{ totalAmount: 90_000, depositPaid: 10_000, paidAmount: 10_000, balance: 80_000 },
  });
  const invoice = {
    ...{ orderId: order.id, businessUid: folake.id, deliveryStatus: 'sent', clientVisible: true },
    ...{ totalAmount: 90_000, depositPaid: 10_000, balance: 80_000 },
  };
  const id = `PI-${folake.id}`;
  await folake.upsertBrovikProformaInvoice(id, invoice);
  const payment = { id: `PAY-${folake.id}`, amount: 80_000, pi_id: id };
  await pay(payment).throwOnError();

  // The payment is added to the deposit: 10,000 + 80,000 = 90,000.
  const paid = { paidAmount: 90_000, balance: 0, paymentStatus: 'paid' };
  expect(await ada.getOrder(order.id)).toMatchObject({
    ...paid,
    cofraPayments: [{ amount: 80_000 }],
  });
  expect(await ada.listClientProformaInvoices(ada.id)).toMatchObject([paid]);
  expect(await rowsOf(folake, 'items', { id: `NOT-CF-${payment.id}` })).toHaveLength(1);

  // Both copies date from before the payment and still say 80,000 is open. The amounts are
  // ignored, but the new status of the order is accepted, and the timeline keeps its one payment
  // entry.
  expect(await folake.upsertBrovikProformaInvoice(id, invoice)).toMatchObject(paid);
  expect(await folake.upsertOrder({ ...order, status: 'sewing' })).toMatchObject({
    ...paid,
    status: 'sewing',
    timeline: [{ type: 'cofra_full_payment' }],
  });
});

test('the last piece of a garment is sold once', async () => {
  const listing = { id: `MKT-${folake.id}`, sellerUid: folake.id, title: 'Gown', quantity: 1 };
  await folake.upsertMarketListing({
    ...listing,
    pricingMode: 'fixed',
    metadata: { askingPrice: 200 },
  });
  // Prepares two buyers up to the unpaid invoice while there is one piece, so waiting for payment
  // reserves nothing.
  for (const buyer of ['first', 'second']) {
    const id = `MREQ-${folake.id}-${buyer}`;
    const wish = { requestKind: 'market_purchase', marketListingId: listing.id };
    await ada.upsertBrovikJobRequest(id, { fromUid: ada.id, toUid: folake.id, ...wish });
    const agreement = { id: `MAG-${id}`, request_id: id, listing_id: listing.id };
    const sides = { seller_uid: folake.id, buyer_uid: ada.id };
    const agreements = folake.client.from('brovik_market_agreements');
    await agreements.insert({ ...agreement, ...sides }).throwOnError();
    await folake.upsertBrovikProformaInvoice(`PI-${id}`, { businessUid: folake.id, balance: 224 });
    // Ties the agreement to its invoice, which is how a payment for the invoice can be traced to
    // the garment.
    await agreements
      .update({ pi_id: `PI-${id}` })
      .eq('id', agreement.id)
      .throwOnError();
  }
  // Gives undefined when the payment went through, and otherwise the message of the refusal.
  const payFor = async (buyer: string) => {
    const id = `${folake.id}-${buyer}`;
    const { error } = await pay({ id: `PAY-${id}`, amount: 224, pi_id: `PI-MREQ-${id}` });
    return error?.message;
  };
  expect(await payFor('first')).toBeUndefined();
  expect(await payFor('second')).toBe('This garment has been sold to somebody else.');

  const states = async () => {
    const sales = await rowsOf(ada, 'brovik_market_agreements', { listing_id: listing.id });
    return sales.map((sale) => sale.fulfilment_status).sort();
  };
  // The second agreement isn't deleted but marked as sold out.
  expect(await states()).toEqual(['paid', 'sold_out']);
  await folake.upsertMarketListing({ ...listing, quantity: 2 });
  // With a quantity of 2 it can be paid again, while the paid one stays paid.
  expect(await states()).toEqual(['awaiting_payment', 'paid']);
});
