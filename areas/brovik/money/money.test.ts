/*
 * Checks the money rules that need no server: what a total consists of, whom an invoice belongs
 * to, which label a state gets, which documents a filter lets through, and how payments and
 * releases are counted. The cases build records with the same readers that the app uses on server
 * rows, so defaults for absent fields are tested along with the rules. Many inputs contradict
 * themselves on purpose, such as a cancelled invoice with nothing left to pay, to fix which fact
 * wins.
 */
import { createStore } from 'zustand/vanilla';

import type { Fields } from '@/base/fields';
import { completeOrder } from '../orders/orders';
import { cofraPaymentOf } from '../records/money/cofraPayments';
import { documentOf } from '../records/money/documents';
import { governedReleaseOf, governedRequestOf } from '../records/money/governedFunds';
import { brovikProformaInvoiceFromRow } from '../records/money/invoices';
import { paymentRequestOf } from '../records/money/paymentRequests';
import { business } from '../workspace/business/business';
import type { Workspace } from '../workspace/workspace.types';
import { chargesOf, formatMoney } from './amounts';
import { documentStatusWord, matchesDocumentFilters, noFilters } from './documents';
import { fundPosition, governedFundStatusLabel } from './funds';
import { withPayment } from './payments';
import { resolveProformaClient } from './sendProforma';
import { paymentRequestStatus, proformaPaymentLabel } from './states';

/**
 * The row has nothing but metadata, so what a case leaves out gets the reader's default.
 */
const invoiceOf = (metadata: Fields) => brovikProformaInvoiceFromRow({ metadata });

test('an invoice lists all that its total consists of', () => {
  const job = {
    ...{ labourAmount: 45_000, fabricCost: 38_000, vatPct: 7.5, vatAmount: 3375 },
    ...{ vanticPercent: 5, vanticAmount: 2250, fgcPercent: 2, fgcAmount: 760 },
  };
  const sale = {
    ...{ orderKind: 'market_purchase', labourAmount: 20_000, deliveryFee: 1500, dgcAmount: 30.5 },
    vatAmount: 0,
  };
  // Adds up the listed charges, so a charge missing from the list shows as a wrong total. The job
  // gives 45,000 + 38,000 + 3,375 + 2,250 + 760 = 89,385, the sale 20,000 + 1,500 + 30.5 =
  // 21,530.5.
  const total = (invoice: Fields) =>
    chargesOf(invoiceOf(invoice)).reduce((sum, { amount }) => sum + amount, 0);
  expect([total(job), total(sale)]).toEqual([89_385, 21_530.5]);
  // The VAT of 0 gets no line, while a charge with an amount but no percentage is listed as 0%.
  expect(chargesOf(invoiceOf(sale)).map(({ label }) => label)).toEqual([
    'Garment',
    'Delivery',
    'DGC (0%)',
  ]);
  // The currency code may be in small letters, and an empty one means naira. Null counts as 0, and
  // the gap after USD is a non-breaking space.
  expect([formatMoney(1250.5, 'ngn'), formatMoney('3', 'USD'), formatMoney(null, '')]).toEqual([
    '₦1,250.50',
    'USD\u00a03.00',
    '₦0',
  ]);
});

test('an invoice finds its client by account, and by name only where nobody else can be meant', () => {
  const client = (fullName: string, clientUid: string, phone = '') => ({
    fullName,
    clientUid,
    phone,
  });
  // The first two entries share a phone but one has no account, the third repeats the second's
  // account, and the next two have one name with different accounts.
  const clients = [
    client('Tolu Obi', '', '+234 803 555 0117'),
    client('Ada Obi', 'ada', '+234 803 555 0117'),
    client('Ada Obi', 'ada'),
    client('Bola Ade', 'bola-1'),
    client('Bola Ade', 'bola-2'),
    client('Chi Eze', 'chi', '0801 111 2222'),
  ];
  const uidOf = (invoice: Fields) => resolveProformaClient(invoiceOf(invoice), clients).uid;
  // An account on the invoice wins, even where the name fits somebody else in the list.
  expect(uidOf({ clientUid: 'stranger', clientName: 'Ada Obi' })).toBe('stranger');
  // The local form 0803… matches +234 803…, and the entry without an account doesn't make the
  // match doubtful. The name isn't needed here.
  expect(uidOf({ clientPhone: '08035550117', clientName: 'Somebody' })).toBe('ada');
  // Case and outer spaces don't matter, and two entries with the same account count as one person.
  expect(uidOf({ clientName: 'ada obi ' })).toBe('ada');
  // Two accounts fit, so none is chosen.
  expect(uidOf({ clientName: 'Bola Ade' })).toBe('');
  // The name fits one entry, but a different phone number rules it out.
  expect(uidOf({ clientName: 'Chi Eze', clientPhone: '0809 999 9999' })).toBe('');
  expect(uidOf({})).toBe('');
});

// A refund outranks a cancellation, and a cancellation outranks a settled balance. A balance of 0
// isn't enough for PAID: in the fourth case no payment is known, so the invoice stays UNPAID.
test.each<[Fields, string]>([
  [{ status: 'Cancelled', balance: 0, paidAmount: 5 }, 'CANCELLED'],
  [{ status: 'cancelled', paymentStatus: 'refunded', balance: 0, paidAmount: 5 }, 'REFUNDED'],
  [{ balance: 0, paidAmount: 5000 }, 'PAID'],
  [{ balance: 0, paymentStatus: 'unpaid' }, 'UNPAID'],
  [{ balance: 4000, paidAmount: 1000 }, 'PART PAID'],
  [{ balance: 5000, paymentStatus: 'proforma_unpaid' }, 'UNPAID'],
])('the payment of invoice %j is called %s', (invoice, label) => {
  expect(proformaPaymentLabel(invoiceOf(invoice)).label).toBe(label);
});

// A cancelled payment outranks governed funds, and a status of paid outranks a balance of 10.
// Without that status the amounts decide: 4 paid of 10 is PART PAID.
test.each<[Fields, string]>([
  [{ lifecycleStatus: 'paid_funds_governed', paymentStatus: 'cancelled' }, 'CANCELLED'],
  [{ lifecycleStatus: 'paid_funds_governed', balance: 10 }, 'PAID · FUNDS GOVERNED'],
  [{ status: 'pending', paymentStatus: 'paid', balance: 10 }, 'PAID'],
  [{ status: 'pending', totalAmount: 10, balance: 0 }, 'PAID'],
  [{ status: 'pending', totalAmount: 10, paidAmount: 4, balance: 6 }, 'PART PAID'],
  [{ status: 'pending', totalAmount: 10, balance: 10 }, 'PENDING'],
])('payment request %j is %s', (request, label) => {
  expect(paymentRequestStatus(paymentRequestOf({ metadata: request })).label).toBe(label);
});

test('documents are found by words, state, amount and month', () => {
  // Months count from 0, so now is 15 March and the invoice below was last changed on 28 February.
  const now = new Date(2027, 2, 15).getTime();
  const invoice = {
    ...{ piNo: 'PI-7', clientName: 'Ada Obi', totalAmount: 5000 },
    ...{ paymentStatus: 'proforma_unpaid', updatedAt: new Date(2027, 1, 28).getTime() },
  };
  const passes = (filters: Partial<typeof noFilters>, document: Fields = invoice) =>
    matchesDocumentFilters(documentOf('proforma', document), { ...noFilters, ...filters }, now);
  // A receipt that says nothing about its state counts as paid.
  expect(documentStatusWord(documentOf('receipt', {}))).toBe('paid');
  expect(passes({ status: 'unpaid' }, { ...invoice, status: 'cancelled' })).toBe(false);
  expect(passes({ search: ' ada' })).toBe(true);
  // The search doesn't look at amounts; min and max are there for those.
  expect(passes({ search: '5000' })).toBe(false);
  expect([passes({ status: 'unpaid' }), passes({ status: 'paid' })]).toEqual([true, false]);
  // Limits are typed text, so the sign and the comma have to be read away. A max of 0 sets no
  // limit, or 5,000 would fail it.
  expect([passes({ min: '₦5,000', max: '0' }), passes({ max: '4,999' })]).toEqual([true, false]);
  expect([passes({ period: 'last_month' }), passes({ period: 'this_month' })]).toEqual([
    true,
    false,
  ]);
  // A document without a date is listed until a period is asked for.
  expect([passes({}, {}), passes({ period: 'three_months' }, {})]).toEqual([true, false]);
  const sent = { ...invoice, deliveryStatus: 'sent' };
  expect([passes({ status: 'sent' }, sent), passes({ status: 'draft' }, sent)]).toEqual([
    true,
    false,
  ]);
  // With now on the 15th, a date on the 14th is overdue and the 15th itself isn't yet. Nothing is
  // overdue once the balance is 0 or the invoice is cancelled.
  const due = (day: number, more: Fields = {}) =>
    passes(
      { status: 'overdue' },
      { ...sent, balance: 1, deliveryDate: Date.UTC(2027, 2, day), ...more },
    );
  expect([due(14), due(15), due(14, { balance: 0 }), due(14, { status: 'cancelled' })]).toEqual([
    ...[true, false, false, false],
  ]);
  // A refund has a negative amount, so it is listed without limits but falls below a min of 1.
  const refund = { amount: -5000, status: 'refunded' };
  const lists = (filters: Partial<typeof noFilters>) =>
    matchesDocumentFilters(documentOf('receipt', refund), { ...noFilters, ...filters }, now);
  expect([lists({}), lists({ min: '1' })]).toEqual([true, false]);
});

test('a payment counts for the order that it names, whoever else has the same number', () => {
  // withPayment needs the workspace just to build its timeline entry, so a store with the business
  // slice will do.
  const store = createStore(() => ({ [business.name]: business.initial() }));
  const workspace = { me: 'me', store } as unknown as Workspace;
  const order = completeOrder({ id: 'O1', piV2Id: 'P1', piNo: 'PI-7', totalAmount: 100 });
  // withPayment gives back the very same order when there is nothing to add, so comparing identity
  // tells whether the payment counted.
  const isPaidBy = (row: Fields) =>
    withPayment(
      workspace,
      order,
      cofraPaymentOf({ id: 'PAY', amount: 100, pi_no: 'PI-7', ...row }),
    ) !== order;
  expect([{ order_id: 'O2' }, { pi_id: 'P2' }].map(isPaidBy)).toEqual([false, false]);
  // The empty case names neither order nor invoice id, so the number PI-7 decides.
  expect([{ order_id: 'O1' }, { pi_id: 'P1' }, {}].map(isPaidBy)).toEqual([true, true, true]);
});

test('money counts once', () => {
  const row = {
    ...{ id: 'R1', total_tailor_amount: 83_000, initial_access_amount: '60500' },
  };
  const releaseWith = (fields: Fields) => governedReleaseOf({ ...row, ...fields });
  const release = releaseWith({});

  const asked = { brovik_release_id: 'R1', request_state: 'pending', requested_amount: 60_500 };
  const request = governedRequestOf(asked);
  const done = releaseWith({
    wallet_transfer_state: 'transferred',
    approved_wallet_amount: 83_000,
  });
  // 83,000 in total less 60,500 open to request leaves 22,500. The 60,500 comes as text and must
  // still be counted as a number.
  expect(fundPosition([release], [])).toMatchObject({ available: 60_500, remainder: 22_500 });
  // What has been asked for moves from available to pending, so it can't be asked for twice; a
  // rejection moves it back.
  expect(fundPosition([release], [request])).toMatchObject({ available: 0, pending: 60_500 });
  const rejected = governedRequestOf({ ...asked, request_state: 'rejected' });
  expect(fundPosition([release], [rejected])).toMatchObject({ available: 60_500, pending: 0 });
  // Once the transfer is done, the request behind it no longer counts as pending, or its 60,500
  // would stand beside the 83,000 released.
  expect(fundPosition([done], [request])).toMatchObject({ pending: 0, released: 83_000 });
  expect(governedFundStatusLabel(done, rejected).label).toBe('Rejected');
  const returned = releaseWith({ wallet_transfer_state: 'returned', initial_access_amount: 0 });
  // Returned money is neither available nor pending, although a request for it is still open.
  expect(fundPosition([returned], [request])).toMatchObject({ available: 0, pending: 0 });
  expect(governedFundStatusLabel(returned).label).toBe('Returned to client');
  const later = releaseWith({ initial_access_amount: 0 });
  expect(governedFundStatusLabel(later).label).toBe('Held until receipt');
  expect(governedFundStatusLabel(release).label).toBe('Eligible to Request');
});
