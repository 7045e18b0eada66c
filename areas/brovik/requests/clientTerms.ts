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
    await storeMove(workspace, request, { negotiationStatus: 'client_approved' });
    dropTerms(workspace, request.id);
    await sendBrovikPush(request.receiverUid, 'brovik-job-terms-approved', request.id);
    const [title, message] = isMarketPurchase(request)
      ? ['Market Terms Approved', 'The T/B has been notified that you accepted the Market bargain.']
      : ['Terms Approved', 'The tailor has been notified.'];
    workspaceAlert(workspace, 'success', title, message);
  });

/** The client sends the terms that were typed. */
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
  const failure: [string, string] = ['Counter Offer Failed', 'Unable to send your counter offer.'];
  return attempt(workspace, failure, async () => {
    await storeMove(workspace, request, {
      ...proposed,
      negotiationStatus: 'client_countered',
      proposalVersion: terms.version + 1,
    });
    dropTerms(workspace, request.id);
    await sendBrovikPush(request.receiverUid, 'brovik-job-terms-countered', request.id);
    const [title, message] = terms.isMarket
      ? ['Market Counter Sent', 'The T/B has been notified of your revised garment price.']
      : ['Counter Offer Sent', 'The tailor has been notified of your revised terms.'];
    workspaceAlert(workspace, 'success', title, message);
  });
}
