/*
 * Checks the charges on orders and market sales, the rules for returns that a sale keeps, and the
 * lookup of the tax. The price tables run one base job or sale through small changes against the
 * same fixed policies, so each expected number can be worked out by hand. The last test replaces
 * findRow with a spy and needs no server.
 */
import * as rows from '../records/mapping/rows';
import { findFinanceSettings } from '../records/money/financeSettings';
import type { BrovikDisputeReturnPolicy } from '../records/money/policies';
import { buildBrovikDisputeReturnSnapshot, marketPolicyOf } from '../records/money/policies';
import { attachDisputeReturnSnapshot, computeMarketCharges, computeOrderCharges } from './charges';
import { type Policies, policies as slice } from './policies';

/**
 * The defaults have the fabric charge enabled, which the first order below relies on.
 */
const initial = slice.initial() as Policies;
const policies: Policies = {
  ...initial,
  financeSettings: { vatPercent: '7.5', source: 'test' },
  serviceChargePolicy: { ...initial.serviceChargePolicy, percent: 5, fgcPercent: 2 },
  marketPolicy: marketPolicyOf({ vanticPercent: 3, dgcPercent: 10 }),
};

/**
 * With the policies above: tax is 7.5 % of 100 = 7.5, the service charge 5 % of 100 = 5, and the
 * fabric charge 2 % of 50 = 1. Gross is 100 + 50 + 7.5 = 157.5, and the total 163.5.
 */
const job = { subtotal: 100, fabricCost: 50, fabricSource: 'tailor' };
const noCharges = { vanticAmount: 0, vanticEnabled: false, fgcAmount: 0, total: 157.5 };

// An imported order still pays the service charge, as just manual_client is free of it, but the
// fabric charge needs a client from Orvanta and a tailor who finds the fabric. A deposit of 900
// exceeds the total, so the balance stops at 0.
test.each<[string, object, object]>([
  [
    'a client from Orvanta',
    {},
    { vatAmount: 7.5, fgcAmount: 1, vanticAmount: 5, grossAmount: 157.5, total: 163.5 },
  ],
  [
    'a client in the shop',
    { transactionOrigin: 'manual_client' },
    { ...noCharges, serviceChargeEligibility: 'pbs_included' },
  ],
  ['another origin', { transactionOrigin: 'import' }, { vanticAmount: 5, fgcAmount: 0 }],
  ['own fabric', { fabricSource: 'client' }, { vanticAmount: 5, fgcAmount: 0, fgcEnabled: false }],
  ['no tax', { applyVat: false }, { vatPct: 0, vatAmount: 0, policy: { vatPercent: 0 } }],
  ['a large deposit', { depositPaid: 900 }, { balance: 0 }],
  ['half a kobo', { subtotal: 1.005, fabricCost: 0 }, { vanticBase: 1.01 }],
])('an order with %s', (_what, input, expected) => {
  expect(computeOrderCharges(policies, { ...job, ...input })).toMatchObject(expected);
});

// Delivered: 200 + 15 tax + 6 service charge + 15 delivery + 1.5 on the delivery = 237.5. Pickup
// is the default and drops the last two, even though a fee of 15 is passed in, which leaves 221.
test.each<[string, object, object]>([
  [
    'delivery',
    { deliveryMethod: 'delivery' },
    { vatAmount: 15, vanticAmount: 6, dgcAmount: 1.5, total: 237.5 },
  ],
  ['pickup', {}, { deliveryFee: 0, dgcPercent: 0, dgcAmount: 0, total: 221 }],
  ['a negative price', { garmentAmount: -5 }, { garmentAmount: 0, total: 0 }],
])('a sale with %s', (_what, input, expected) => {
  const sale = { garmentAmount: 200, deliveryFee: 15, ...input };
  expect(computeMarketCharges(policies, sale)).toMatchObject(expected);
});

/**
 * Different hours for reporting and returning show which window each date came from.
 */
const rules = {
  policyVersion: 4,
  windows: { orderIssueReportingHours: 72, marketIssueReportingHours: 24, marketReturnHours: 72 },
} as BrovikDisputeReturnPolicy;

// Version 5 is in force by the second call, but the kept version 4 wins while the new tax of 10 is
// taken over. Without any rules, the snapshot comes back with nothing added.
test('rules for returns stay as they were when the sale first kept them', () => {
  const now = { ...policies, disputeReturnPolicy: rules };
  const first = attachDisputeReturnSnapshot(now, { vatPercent: 7.5 });
  expect(first).toMatchObject({ vatPercent: 7.5, disputeReturn: { policyVersion: 4 } });
  const later = { ...now, disputeReturnPolicy: { ...rules, policyVersion: 5 } };
  const again = attachDisputeReturnSnapshot(later, { vatPercent: 10 }, 'order', { ...first });
  expect(again).toEqual({ ...first, vatPercent: 10 });
  expect(attachDisputeReturnSnapshot(policies, { vatPercent: 1 })).toEqual({ vatPercent: 1 });
});

// An order has no return date here, so its 72 hours of reporting decide. For a market sale,
// reporting ends after 24 hours and returning after 72, and the later date is the overall one.
// Without a receipt no period has begun.
test('periods begin with the receipt', () => {
  const received = '2024-01-01T00:00:00.000Z';
  const threeDays = '2024-01-04T00:00:00.000Z';
  expect(buildBrovikDisputeReturnSnapshot(rules, 'order', received)).toMatchObject({
    disputeEligibilityExpiryTimestamp: threeDays,
    returnEligibilityExpiryTimestamp: null,
    eligibilityExpiryTimestamp: threeDays,
  });
  expect(buildBrovikDisputeReturnSnapshot(rules, 'market', received)).toMatchObject({
    disputeEligibilityExpiryTimestamp: '2024-01-02T00:00:00.000Z',
    eligibilityExpiryTimestamp: threeDays,
  });
  expect(buildBrovikDisputeReturnSnapshot(rules, 'order')).toMatchObject({
    receiptTimestamp: null,
    eligibilityExpiryTimestamp: null,
  });
});

// PGRST205 means that the table doesn't exist, so the search goes on to the next one.
test('the tax is in the first table that a server has, and nobody knows it without a connection', async () => {
  const findRow = jest.spyOn(rows, 'findRow');
  findRow.mockRejectedValueOnce({ code: 'PGRST205', message: 'Could not find the table' });
  findRow.mockResolvedValueOnce({ id: 'finance', settings: { vat_percent: 7.5 } });
  expect(await findFinanceSettings()).toMatchObject({ vatPercent: '7.5' });
  // A failed connection must reach the caller. Taken for a missing setting, it would make the tax
  // look known.
  findRow.mockRejectedValueOnce(new TypeError('Network request failed'));
  await expect(findFinanceSettings()).rejects.toThrow('Network request failed');
  findRow.mockRestore();
});
