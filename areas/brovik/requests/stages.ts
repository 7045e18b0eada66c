import type { Colors } from '@/ui/theme';
import type { BrovikJobRequest } from '../records/work/jobRequests';

/** Where a request stands, as its badge shows it. */
export const jobRequestStages = {
  pending_review: { label: 'Pending Review', color: 'pending' },
  negotiating: { label: 'Negotiating', color: 'negotiating' },
  technical_confirmed: { label: 'Technical Confirmed', color: 'accent' },
  financials_pending: { label: 'Financials Pending', color: 'ready' },
  order_open: { label: 'Order Open', color: 'done' },
  rejected: { label: 'Rejected', color: 'dangerText' },
} satisfies Record<string, { label: string; color: keyof Colors }>;

export type BrovikJobRequestStage = keyof typeof jobRequestStages;

export const stageOf = ({ workflowStage }: BrovikJobRequest): BrovikJobRequestStage =>
  Object.hasOwn(jobRequestStages, workflowStage)
    ? (workflowStage as BrovikJobRequestStage)
    : 'pending_review';

export const isWaitingForReview = ({ workflowStage, status }: BrovikJobRequest): boolean =>
  workflowStage === 'pending_review' || status === 'pending';

const closed = new Set(
  'technical_confirmed accepted order_open rejected cancelled canceled expired completed closed'.split(
    ' ',
  ),
);

/** Whether the business still has to answer it, or waits for the client's answer. */
export const isOpenRequest = (request: BrovikJobRequest): boolean =>
  !closed.has(request.workflowStage.toLowerCase()) &&
  !closed.has(request.status.toLowerCase()) &&
  !['tailor_accepted', 'client_accepted'].includes(String(request.negotiationStatus));
