/*
 * Checks the rules of handover, eligibility and rating on plain objects, without a server. The
 * handover test walks at random through presses and status changes, while the other two go through
 * tables of cases. Seed and date are fixed, so each run sees the same input.
 */
import type { BrovikTransactionEligibility } from '@/contract/tailoringProof';
import { handoverAfter } from '../orders/statuses';
import type { BrovikOrder } from '../records/work/orders';
import { describeEligibility } from './eligibility';
import { handoverSteps } from './handover';
import { isCompletedJob } from './ratings';

test('a finished order always has a next step until it has left, whatever was pressed before', () => {
  // What each step leaves on the order. Filming sets the evidence id too, as `handoverSteps`
  // decides by it.
  const next = {
    prepare: { handoverStatus: 'prepare_handover' },
    film: { handoverStatus: 'evidence_complete', packagingEvidenceId: 'E1' },
    handOver: { handoverStatus: 'dispatched' },
  };
  const statuses = ['pending', 'in_progress', 'ready'];
  let seed = 7;
  const pick = <Item>(items: readonly Item[]): Item => {
    // A small generator whose products stay exact in a JavaScript number. The first draw is 7 ×
    // 48,271 = 337,897, which leaves 1 when divided by 3 and so picks "in_progress".
    seed = (seed * 48_271) % 2_147_483_647;
    return items[seed % items.length]!;
  };
  for (const needsFilm of [true, false]) {
    // The seed runs on from walk to walk, so they take different paths.
    for (let walk = 0; walk < 200; walk += 1) {
      let order = { status: 'pending', handoverStatus: 'production' } as BrovikOrder;
      for (let press = 0; press < 20; press += 1) {
        const steps = handoverSteps(order, needsFilm);
        const hasLeft = order.handoverStatus === 'dispatched';
        // The order stands on both sides only so that a failure shows which one it was.
        expect([order, steps.length > 0]).toEqual([order, order.status === 'ready' && !hasLeft]);
        // With steps on offer, a draw decides between taking one and changing the status; without
        // any, only the status can change.
        if (steps.length && pick([true, false])) {
          order = { ...order, ...next[pick(steps)] };
        } else {
          const status = pick(statuses);
          // Pressing the status that an order has changes nothing.
          if (status !== order.status) {
            order = { ...order, status, handoverStatus: handoverAfter(order, status) };
          }
        }
      }
    }
  }
});

const hour = 3_600_000;
const now = Date.parse('2027-01-10T12:00:00Z');
/**
 * Both periods end at the same moment, so the type alone decides which wording is expected. The
 * server's time is part of the result, which keeps the real clock out of it.
 */
const after = (time: number): BrovikTransactionEligibility => {
  const end = new Date(now + time).toISOString();
  return {
    disputeEligible: true,
    disputeEligibilityExpiryTimestamp: end,
    returnEligible: true,
    returnEligibilityExpiryTimestamp: end,
    eligibilityPreservedByActiveCase: false,
    serverNow: new Date(now).toISOString(),
  };
};

// The times sit at the edges: 0 is still open, and -1 millisecond has ended.
test.each([
  ['order', null, 'Eligibility begins after governed receipt confirmation.'],
  ['order', after(53.2 * hour), 'Problem reporting eligible · 2 days 6h remaining'],
  ['market', after(24 * hour), 'Return eligible · 1 day remaining'],
  ['order', after(47.5 * hour), 'Problem reporting eligible · 2 days remaining'],
  ['order', after(0), 'Problem reporting eligible · 1 hour remaining'],
  ['order', after(1.5 * hour), 'Problem reporting eligible · 2 hours remaining'],
  ['order', after(-1), expect.stringMatching(/^Standard issue-reporting period ended .*2027$/)],
  [
    'order',
    { ...after(-1), eligibilityPreservedByActiveCase: true },
    'Eligibility preserved · active Tovrin case',
  ],
  [
    'market',
    { ...after(1), returnEligibilityExpiryTimestamp: null },
    'Return period is not yet configured by CC.',
  ],
] as const)('the time that is left for a complaint, %s %#', (type, found, words) => {
  expect(describeEligibility(type, { receiptConfirmedAt: null }, found)).toEqual(words);
});

// A delivery time is enough, even while the status still says "ready".
test.each([
  [{ status: 'delivered' }, true],
  [{ status: 'ready', deliveredAt: 1 }, true],
  [{ status: 'ready' }, false],
])('an order can be rated when it is finished: %j', (order, canRate) => {
  expect(isCompletedJob(order)).toBe(canRate);
});
