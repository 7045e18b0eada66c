/*
 * Plays out the bargaining over a tailor's request between one business and one client, who are
 * opened once and shared by the tests. `ask` files a new request as the client, and `propose`
 * turns a stored request into the tailor's next offer. Each round builds on the row that the last
 * one returned, so the steps of the first test must keep their order. The other tests check who
 * may take part in a request and what deleting it does to each side's list.
 */
import type { Fields } from '@/base/fields';
import {
  type Business,
  type Client,
  openBusiness,
  openClient,
  rowsOf,
} from '../../../testing/workshops';

let folake: Business;
let ada: Client;

beforeAll(async () => {
  [folake, ada] = [await openBusiness('Folake Couture'), await openClient('Ada Obi')];
});

/**
 * Gives each request an id of its own, as the tests share one client and an upsert with a used id
 * would reach the earlier request.
 */
let sent = 0;

/** A request for a garment whose fabric the tailor brings. */
async function ask(more: Fields = {}) {
  sent += 1;
  const request = {
    senderUid: ada.id,
    receiverUid: folake.id,
    title: 'Agbada',
    fabricSource: 'tailor',
  };
  return ada.upsertBrovikJobRequest(`${ada.id}-${sent}`, { ...request, ...more });
}

/**
 * A proposalVersion of null counts as 0, so the first offer is version 1, and a counter of version
 * 2 leads to 3. The amounts given here add up to 83,000.
 */
const propose = (request: Fields | null, more: Fields = {}) => ({
  ...request,
  negotiationStatus: 'tailor_proposed',
  proposalVersion: Number(request?.proposalVersion) + 1,
  labourAmount: 45_000,
  fabricCost: 38_000,
  labourWithdrawalPercent: 50,
  fabricWithdrawalPercent: 100,
  ...more,
});

const outOfDate = { code: 'PT409' };

test('terms are bargained for in turns, and an approval names the terms that are stored', async () => {
  // The client tries to file the request with terms that are already approved. The answer must
  // have dropped them, and must bear a client name that was never sent.
  const request = await ask({
    agreedTotalAmount: 1,
    labourAmount: 1,
    negotiationStatus: 'client_approved',
  });
  expect(request).toMatchObject({
    negotiationStatus: null,
    labourAmount: null,
    clientName: 'Ada Obi',
  });
  expect(request).not.toHaveProperty('agreedTotalAmount');
  const id = request?.id ?? '';
  const proposed = await folake.upsertBrovikJobRequest(id, propose(request));
  expect(proposed).toMatchObject({
    totalAmount: 83_000,
    proposalBy: 'tailor',
    workflowStage: 'negotiating',
  });

  const cheaper = {
    ...proposed,
    negotiationStatus: 'client_countered',
    proposalVersion: 2,
    labourAmount: 40_000,
  };
  // Not the business's move.
  await expect(folake.upsertBrovikJobRequest(id, cheaper)).rejects.toMatchObject(outOfDate);
  const countered = await ada.upsertBrovikJobRequest(id, cheaper);
  expect(countered).toMatchObject({ totalAmount: 78_000, proposalBy: 'client' });

  // Labour of 50,000 and the fabric's 38,000 make the 88,000 that the history shows for version 3.
  const again = await folake.upsertBrovikJobRequest(
    id,
    propose(countered, { labourAmount: 50_000 }),
  );
  // Another phone of the client's still shows the first proposal.
  const approve = (shown: Fields | null) =>
    ada.upsertBrovikJobRequest(id, { ...shown, negotiationStatus: 'client_approved' });
  await expect(approve(proposed)).rejects.toMatchObject(outOfDate);
  // The version is right here, but the labour isn't what is stored, so a matching version alone
  // doesn't carry an approval.
  await expect(approve({ ...again, labourAmount: 1 })).rejects.toMatchObject(outOfDate);
  const approved = await approve(again);
  expect(approved).toMatchObject({ labourAmount: 50_000, proposalVersion: 3 });
  // An answer was lost, and the phone sends the same again.
  expect(await approve(again)).toMatchObject({ clientApprovedAt: approved?.clientApprovedAt });

  // Once the client has approved version 3, a version 4 from the tailor is refused too.
  await expect(folake.upsertBrovikJobRequest(id, propose(approved))).rejects.toMatchObject(
    outOfDate,
  );
  const accepted = { ...approved, negotiationStatus: 'tailor_accepted', acceptedOrderId: 'BM-1' };
  expect(await folake.upsertBrovikJobRequest(id, accepted)).toMatchObject({
    status: 'accepted',
    workflowStage: 'technical_confirmed',
    acceptedOrderId: 'BM-1',
    proposalHistory: [
      { version: 1, proposalBy: 'tailor', totalAmount: 83_000 },
      { version: 2, proposalBy: 'client', totalAmount: 78_000 },
      { version: 3, proposalBy: 'tailor', totalAmount: 88_000 },
    ],
  });
  await expect(folake.updateJobRequestWorkflowStage(id, 'rejected')).rejects.toMatchObject(
    outOfDate,
  );
});

test('nobody sends a request as somebody else, or takes part in that of others', async () => {
  const musa = await openBusiness('Arewa Stitches');
  const forged = { senderUid: ada.id, receiverUid: musa.id };
  await expect(musa.upsertBrovikJobRequest('forged', forged)).rejects.toThrow('Only the client');
  const request = await ask();
  const id = request?.id ?? '';
  // Naming itself as the receiver doesn't let a third business into a request that went to
  // another.
  await expect(
    musa.upsertBrovikJobRequest(id, { ...request, receiverUid: musa.id }),
  ).rejects.toThrow();
});

test('who deletes a request hides it from their own list only', async () => {
  const request = await ask();
  const id = request?.id ?? '';
  await folake.deleteBrovikJobRequest(id);
  expect(await rowsOf(folake, 'brovik_job_requests', { id })).toEqual([]);
  // The client keeps the row, and learns from its stage that the business turned it down.
  expect(await rowsOf(ada, 'brovik_job_requests', { id })).toMatchObject([
    { title: 'Agbada', workflow_stage: 'rejected' },
  ]);
});
