/*
 * Carries out the client's side of a bargain: approving the proposal of the business, or answering
 * it with other terms. Both ways store the move first, then drop the typed draft, send a push to
 * the receiver and show the result. A counter-offer is checked before that, and may wait for the
 * person to confirm it.
 */
import { formatAmount } from '../records/money/formatAmount';
import type { BrovikJobRequest } from '../records/work/jobRequests';
import { workspaceAlert } from '../workspace/alerts';
import { sendBrovikPush } from '../workspace/telling/pushes';
import type { Workspace } from '../workspace/workspace.types';
import { bargains, draftOf, dropTerms } from './bargains';
import { attempt, storeMove } from './moves';
import { isMarketPurchase, proposedTerms, termsOf, termsProblem } from './terms';

/** The client agrees to the proposal as it is shown. */
export const approveJobTerms = (workspace: Workspace, request: BrovikJobRequest) =>
  attempt(workspace, ['Approval Failed', 'Unable to approve these terms.'], async () => {
    // Neither amounts nor a new version are sent, so the approval belongs to the stored proposal.
    // Edits that the client had begun are not part of it, and the next line discards them.
    await storeMove(workspace, request, { negotiationStatus: 'client_approved' });
    dropTerms(workspace, request.id);
    await sendBrovikPush(request.receiverUid, 'brovik-job-terms-approved', request.id);
    const [title, message] = isMarketPurchase(request)
      ? ['Market Terms Approved', 'The T/B has been notified that you accepted the Market bargain.']
      : ['Terms Approved', 'The tailor has been notified.'];
    workspaceAlert(workspace, 'success', title, message);
  });

/**
 * The client sends the terms that were typed. As the business may accept them at once, they are asked first if
 * they offer more than is asked for.
 */
export async function counterJobTerms(
  workspace: Workspace,
  request: BrovikJobRequest,
): Promise<boolean> {
  const terms = termsOf(request);
  const proposed = proposedTerms(terms, draftOf(bargains.of(workspace).drafts, request).typed);
  const problem = termsProblem('client', terms, proposed);
  if (problem) {
    workspaceAlert(workspace, 'info', ...problem);
    return false;
  }
  // The lower of the two prices counts, and a missing or zero asking price becomes Infinity, so
  // that it can't win. With a total of 12,000 and an asking price of 10,000, an offer of 10,000
  // goes out at once, while 11,000 brings up the question.
  const asked = Math.min(terms.total, request.marketListingSnapshot?.askingPrice || Infinity);
  if (proposed.totalAmount <= asked) return sendCounter(workspace, request, proposed);
  const question = `You offer ${formatAmount(proposed.totalAmount)}. The price is ${formatAmount(asked)}.`;
  workspaceAlert(workspace, 'warning', 'Offer more than is asked for?', question, [
    { text: 'Change It', style: 'cancel' },
    { text: 'Send', onPress: () => void sendCounter(workspace, request, proposed) },
  ]);
  // False means here that nothing has been sent so far. If the person then presses Send, that
  // result doesn't reach the caller.
  return false;
}

function sendCounter(
  workspace: Workspace,
  request: BrovikJobRequest,
  proposed: ReturnType<typeof proposedTerms>,
): Promise<boolean> {
  const { isMarket, version } = termsOf(request);
  const failure: [string, string] = ['Counter Offer Failed', 'Unable to send your counter offer.'];
  return attempt(workspace, failure, async () => {
    const stored = await storeMove(workspace, request, {
      ...proposed,
      negotiationStatus: 'client_countered',
      proposalVersion: version + 1,
    });
    dropTerms(workspace, request.id);
    await sendBrovikPush(request.receiverUid, 'brovik-job-terms-countered', request.id);
    // The counter-offer is stored by now, and the push is sent, even when the stored record says
    // that it was declined. Just the closing alert differs.
    if (stored.marketCounterDeclined) {
      const offer = formatAmount(proposed.totalAmount);
      const message = `${offer} is less than the T/B accepts. The next price comes from them.`;
      workspaceAlert(workspace, 'info', 'Offer Declined', message);
      return;
    }
    const [title, message] = isMarket
      ? ['Market Counter Sent', 'The T/B has been notified of your revised garment price.']
      : ['Counter Offer Sent', 'The tailor has been notified of your revised terms.'];
    workspaceAlert(workspace, 'success', title, message);
  });
}
