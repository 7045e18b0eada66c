import type { BrovikJobRequest } from '../records/work/jobRequests';

export const isWaitingForReview = ({ workflowStage, status }: BrovikJobRequest): boolean =>
  workflowStage === 'pending_review' || status === 'pending';

const closed = new Set(
  'technical_confirmed accepted order_open rejected cancelled canceled expired completed closed'.split(
    ' ',
  ),
);

/** Nobody has looked at it yet, nor called it off. */
export const isNewRequest = (request: BrovikJobRequest): boolean =>
  isOpenRequest(request) && isWaitingForReview(request);

/** Whether the business still has to answer it, or waits for the client's answer. */
export const isOpenRequest = (request: BrovikJobRequest): boolean =>
  !closed.has(request.workflowStage.toLowerCase()) &&
  !closed.has(request.status.toLowerCase()) &&
  !['tailor_accepted', 'client_accepted'].includes(String(request.negotiationStatus));
