import type { BrovikJobRequest } from '../records/work/jobRequests';
import { frame } from '../workspace/frame';
import type { Workspace } from '../workspace/workspace.types';
import { tellSender } from './businessTerms';
import { attempt } from './moves';
import { isOpenRequest } from './stages';
import { isMarketPurchase } from './terms';

const outcomeOf = (workspace: Workspace, request: BrovikJobRequest) => {
  const kind = isMarketPurchase(request) ? 'purchase' : 'job';
  return workspace.rooms.find(({ acceptances }) => acceptances?.[kind])?.acceptances?.[kind];
};

/** The business agrees to what the client has approved or proposed, and goes on with the work. */
export const acceptJobRequest = (workspace: Workspace, request: BrovikJobRequest) =>
  attempt(workspace, ['Accept Failed', 'Unable to accept this request.'], async () => {
    const outcome = outcomeOf(workspace, request);
    if (!outcome) throw new Error('Unable to accept this request.');
    const isAccepted = await outcome.accept(workspace, request);
    if (!isAccepted) return;
    frame.change(workspace, { requestDetail: null });
    // A purchase has its own notice, with the amount to pay.
    if (!isMarketPurchase(request)) {
      await tellSender(workspace, request, 'brovik-job-request-accepted');
    }
  });

/** Goes on with a request that was accepted before. */
export function resumeAccepted(workspace: Workspace, request: BrovikJobRequest): void {
  frame.change(workspace, { requestDetail: null });
  outcomeOf(workspace, request)?.resume?.(workspace, request);
}

/** Whether the business still has something to do with it: then it stays in the list. */
export const isUnfinished = (workspace: Workspace, request: BrovikJobRequest): boolean =>
  isOpenRequest(request) ||
  (request.workflowStage === 'technical_confirmed' &&
    Boolean(outcomeOf(workspace, request)?.isUnfinished?.(workspace, request)));
