/*
 * Maps a request's stored stage to the label and theme colour of its badge, with stageOf narrowing
 * free text to a key of the table.
 */
import type { Colors } from '@/ui/theme';
import type { BrovikJobRequest } from '../../../records/work/jobRequests';

/** Where a request stands, as its badge shows it. */
export const jobRequestStages = {
  pending_review: { label: 'Pending Review', color: 'pending' },
  negotiating: { label: 'Negotiating', color: 'negotiating' },
  technical_confirmed: { label: 'Technical Confirmed', color: 'accent' },
  financials_pending: { label: 'Financials Pending', color: 'ready' },
  order_open: { label: 'Order Open', color: 'done' },
  rejected: { label: 'Rejected', color: 'dangerText' },
  cancelled: { label: 'Cancelled', color: 'mutedText' },
} satisfies Record<string, { label: string; color: keyof Colors }>;

type BrovikJobRequestStage = keyof typeof jobRequestStages;

/**
 * Only the table's own keys count, so inherited names such as "toString" also fall back to
 * pending_review, and a lookup with the result finds a badge.
 */
export const stageOf = ({ workflowStage }: BrovikJobRequest): BrovikJobRequestStage =>
  Object.hasOwn(jobRequestStages, workflowStage)
    ? (workflowStage as BrovikJobRequestStage)
    : 'pending_review';
