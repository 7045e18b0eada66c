/*
 * Checks the sums of billingOf, reportOf and subletReportOf against small records whose results
 * can be worked out by hand. Orders pass through completeOrder and invoices through
 * brovikProformaInvoiceFromRow, so the tests depend on those conversions too. reportOf is handed a
 * fixed time, which keeps the periods from moving with the clock.
 */
import type { WalletReceipt } from '@/areas/wallet/receipts';
import { completeOrder } from '../orders/orders';
import { brovikProformaInvoiceFromRow } from '../records/money/invoices';
import { type BrovikSublet, subletOf } from '../records/work/sublets';
import { billingOf, reportOf } from './reports';
import { subletReportOf } from './subletReport';

/**
 * Noon on 15 March 2027, local time. Date counts months from zero, while the helper below takes 3
 * for March.
 */
const now = new Date(2027, 2, 15, 12).getTime();
const on = (month: number, day: number) => new Date(2027, month - 1, day).getTime();

/**
 * All orders may share one id, since the reports tell clients apart, not orders.
 */
const order = (fields: object) => completeOrder({ id: 'o', status: 'pending', ...fields });

test('long sums are right to the kobo, and nobody owes what is cancelled or was never sent', () => {
  const sent = { totalAmount: 0.2, paidAmount: 0.1, balance: 0.1, deliveryStatus: 'sent' };
  const invoices = [
    ...Array.from({ length: 1000 }, () => sent),
    { ...sent, status: 'cancelled' },
    { ...sent, deliveryStatus: 'draft' },
    { totalAmount: 50, paidAmount: 50, balance: 0, refundedAmount: 20, deliveryStatus: 'sent' },
    // The price went back, but for the charges.
    {
      totalAmount: 50,
      paidAmount: 50,
      refundedAmount: 45,
      deliveryStatus: 'sent',
      status: 'cancelled',
    },
  ].map((metadata) => brovikProformaInvoiceFromRow({ metadata }));
  // Invoiced is 1000 × 0.2 + (50 - 20) + (50 - 45) = 235, and paid is 1000 × 0.1 + 30 + 5 = 135.
  // The cancelled invoice with a refund still counts for the 5 that was kept; the one without a
  // refund doesn't.
  expect(billingOf(invoices)).toEqual({
    ...{ count: 1002, invoiced: 235, paid: 135, outstanding: 100 },
  });
});

test('a report counts the months of the phone’s calendar', () => {
  const orders = [
    order({ clientId: 'a', createdAt: on(3, 1), dueDate: '14/03/2027' }),
    // She has joined Orvanta since.
    order({
      ...{ clientId: 'a', clientUid: 'ada', createdAt: on(3, 2) },
      ...{ dueDate: '15/03/2027', status: 'In Progress' },
    }),
    order({ clientId: 'b', createdAt: on(3, 2), deliveredAt: on(3, 4), status: 'delivered' }),
    // Nobody works on it any more.
    order({ clientId: 'a', createdAt: on(3, 2), paymentStatus: 'refunded' }),
    order({ clientId: 'c', createdAt: on(2, 28), dueDate: '10/03/2027' }),
    order({ clientId: 'c', createdAt: new Date(2026, 7, 1).getTime() }),
  ];
  const ofBola = { clientUid: 'b', clientName: 'Bola', balance: 100, deliveryStatus: 'sent' };
  const ofAda = { clientUid: 'ada', clientName: 'Ada', balance: 70, createdAt: on(3, 3) };
  const paidInFull = { totalAmount: 40, paidAmount: 40 };
  const proformas = [
    { ...ofBola, totalAmount: 300, createdAt: on(3, 3) },
    { ...ofBola, totalAmount: 9000, createdAt: on(1, 1) },
    { ...ofAda, totalAmount: 600, balance: 0, deliveryStatus: 'sent' },
    // In cash, which the wallet has no receipt of.
    { ...paidInFull, clientName: 'Musa', sentSmsAt: '2027-03-04', createdAt: on(3, 4) },
    { ...paidInFull, ...ofAda, balance: 0, deliveryStatus: 'sent', cofraReference: 'VURE-1' },
    { ...ofAda, deliveryStatus: 'draft' },
  ].map((metadata) => brovikProformaInvoiceFromRow({ metadata }));
  // Both dates are needed: the period filter reads createdAt, and the trend reads paidAt first.
  const receipts = [
    { amount: 860, paidAt: new Date(on(3, 3)).toISOString() },
    { amount: 50, paidAt: new Date(on(2, 3)).toISOString() },
  ].map((receipt) => ({ ...receipt, createdAt: receipt.paidAt }) as WalletReceipt);
  const records = { orders, proformas, receipts };
  const month = reportOf(records, 'this_month', now);
  // Delayed are the order due on the 14th and the February one due on the 10th; the one due today
  // isn't late yet. Invoiced is 300 + 600 + 40 + 40. Collected is the receipt of 860 plus Musa's
  // 40 in cash, and 900 of 900 + 100 gives the rate of 90.
  expect(month).toMatchObject({
    ...{ totalOrders: 4, completed: 1, delayedJobs: 2, turnaround: 2 },
    ...{ activeClients: 2, repeatClients: 1, repeatRate: 50 },
    ...{ invoiced: 980, collected: 900, outstanding: 100, collectionRate: 90, openInvoices: 1 },
  });
  // Adds up to three of the four orders, as the refunded one is left out.
  expect(month.pipeline.map(({ count }) => count)).toEqual([1, 1, 0, 1]);
  // Sorted by the invoiced sum: Ada 640, Bola 300, Musa 40.
  expect(month.contributions).toMatchObject([
    { name: 'Ada', outstanding: 0 },
    { name: 'Bola', outstanding: 100, openInvoices: 1 },
    { name: 'Musa', outstanding: 0 },
  ]);
  // October to March. The order of August is too old for any of these months.
  expect(month.trend.map((each) => [each.orders, each.collected])).toEqual([
    [0, 0],
    [0, 0],
    [0, 0],
    [0, 0],
    [1, 50],
    [4, 900],
  ]);
  // Three months reach back to the first moment of January, which lets in the invoice of 9000 made
  // right then.
  expect(reportOf(records, 'three_months', now).invoiced).toBe(9980);
  expect(reportOf(records, 'all_time', now).totalOrders).toBe(6);
});

test('a sublet is in time until the agreed day ends', () => {
  const completed = (completedAt: string, agreedAmount = 100): BrovikSublet => ({
    ...subletOf({
      origin_business_uid: 'me',
      receiving_business_uid: 'other',
      status: 'completed',
    }),
    ...{ acceptedAt: '2027-04-29T23:00:00Z', completionDate: '2027-05-01', completedAt },
    agreedAmount,
  });
  const active = subletOf({
    ...{ origin_business_uid: 'x', receiving_business_uid: 'me', b2b_relationship_id: 'link' },
  });
  // Two outgoing jobs end 90 minutes apart, on either side of midnight UTC, and one of the two is
  // in time, hence 50. Only the incoming job has a relationship id to look up a name with; the
  // other business gets the general label.
  const all = [
    completed('2027-05-01T23:00:00Z'),
    completed('2027-05-02T00:30:00Z'),
    { ...active, agreedAmount: 70.5 },
  ];
  expect(subletReportOf(all, 'me', { link: 'Zuma Kaftans' })).toMatchObject({
    ...{ activeIncoming: 1, completedOutgoing: 2, receivable: 70.5, payable: 0, onTimeRate: 50 },
    counterparties: [
      { uid: 'other', name: 'Connected T/B', jobs: 2, completed: 2, dated: 2, onTime: 1 },
      { uid: 'x', name: 'Zuma Kaftans', jobs: 1, completed: 0 },
    ],
  });
});
