import type { HumanVerificationCase } from '@/contract/verification/records';
import { serverNow } from '@/server/clock';

/** Temporary access as the status page shows it. */
export interface PopGraceDisplay {
  remainingDays: number;
  /** Null if the start is unknown. */
  originalDays: number | null;
  expiresAt: Date;
}

const oneDay = 86_400_000;
const underReview = ['submitted', 'processing', 'manual_review'];

export function getPopGraceDisplay(
  { pop, status }: HumanVerificationCase,
  now = serverNow(),
): PopGraceDisplay | null {
  if (pop?.status !== 'active' || pop.active !== true || !underReview.includes(status)) return null;
  const end = Date.parse(pop.expires_at);
  if (!(end > now)) return null;
  const grant = Date.parse(pop.approved_at);
  return {
    // A started day counts as a whole one.
    remainingDays: Math.ceil((end - now) / oneDay),
    originalDays: grant < end ? Math.max(1, Math.round((end - grant) / oneDay)) : null,
    expiresAt: new Date(end),
  };
}
