/*
 * Pins down how stored rows are read for the client's order list: the bucket an order falls into,
 * how a bargain ended, its rounds, and which accepted requests still wait for an order. The rows
 * pass through the real record readers first, so column names and payload fallbacks are tested
 * along with the rules.
 */
import { brovikJobRequestFromRow } from '../records/work/jobRequests';
import { brovikOrderFromRow } from '../records/work/orders';
import { awaitingOrder, bargainResolution, listBargainRounds } from './clientOrders';
import { bucketOf, stageOf } from './orderFacts';

const requestOf = (columns: object, payload: object = {}) =>
  brovikJobRequestFromRow({ id: 'r1', ...columns, payload });

// The status column wins over the one in the payload, and a refund takes an order out of the
// buckets even while it is being sewn.
test.each([
  [{ status: 'quality_check' }, 'in_progress'],
  [{ status: 'ready', payload: { status: 'pending' } }, 'ready'],
  [{ status: 'cancelled', payload: { orderKind: 'market_purchase' } }, null],
  [{ payload: { orderKind: 'market_purchase', fulfilmentStatus: 'in_transit' } }, 'ready'],
  [{ status: 'sewing', payment_status: 'refunded' }, null],
])('an order with %j is %s', (row, bucket) => {
  expect(bucketOf(stageOf(brovikOrderFromRow(row)))).toBe(bucket);
});

// The workflow stage is read before the status, so a rejected status doesn't end a bargain whose
// stage is still negotiating.
test.each([
  [{ workflow_stage: 'negotiating', status: 'rejected' }, 'In Bargain'],
  [{ workflow_stage: 'negotiating', negotiation_status: 'tailor_accepted' }, 'Accepted'],
  [{ workflow_stage: 'rejected', status: 'pending' }, 'Declined'],
])('a request with %j is %s', (columns, resolution) => {
  expect(bargainResolution(requestOf(columns))).toBe(resolution);
});

test('rounds are shown in their order, and a stored 0 is an amount', () => {
  // Version 2 comes first here, so the result shows the sorting. Its labourAmount of 0 must win
  // over the 5 beside it, which a fallback with || would take.
  const history = [
    { version: 2, proposal_by: 'Client', labourAmount: 0, labour_amount: 5 },
    { proposalVersion: 1, actor: 'tailor', total_amount: 900, createdAt: '2026-11-02T10:00:00Z' },
  ];
  expect(listBargainRounds(requestOf({}, { proposalHistory: history }))).toMatchObject([
    { version: 1, isClients: false, totalAmount: 900, createdAt: Date.UTC(2026, 10, 2, 10) },
    { version: 2, isClients: true, labourAmount: 0 },
  ]);
  expect(listBargainRounds(requestOf({ proposal_version: 3 }))).toMatchObject([
    { version: 3, legacyLatestOnly: true },
  ]);
  expect(listBargainRounds(requestOf({}))).toEqual([]);
});

test('an accepted request waits until its order is there, and a purchase has none', () => {
  const accepted = { negotiation_status: 'tailor_accepted' };
  // Older stands before newer, so the expected order comes from sorting by updated_at.
  const requests = [
    requestOf({ ...accepted, id: 'older', updated_at: '2026-11-01T10:00:00Z' }),
    requestOf({ ...accepted, id: 'newer', updated_at: '2026-11-02T10:00:00Z' }),
    requestOf({ ...accepted, id: 'ordered' }),
    requestOf({ ...accepted, id: 'bought' }, { requestKind: 'market_purchase' }),
  ];
  const order = brovikOrderFromRow({ id: 'o1', job_request_id: 'ordered' });
  expect(awaitingOrder(requests, [order]).map(({ id }) => id)).toEqual(['newer', 'older']);
});
