import type { HumanVerificationClaims } from '@/contract/verification/records';
import { draftKey } from '../storedKeys';

/** Answers that the server doesn't have yet, and where the person was among the questions. */
export interface HumanVerificationDraft {
  phase: 'consent' | 'claims' | 'review';
  consentIndex: number;
  claimIndex: number;
  claims: HumanVerificationClaims;
  /** ISO 8601 */
  updatedAt: string;
}

export const saveHumanVerificationDraft = (
  caseId: string,
  draft: Omit<HumanVerificationDraft, 'updatedAt'>,
): Promise<void> => draftKey.of(caseId).set({ ...draft, updatedAt: new Date().toISOString() });

/** Null when there is none, or none that can be read. */
export const loadHumanVerificationDraft = (
  caseId: string,
): Promise<HumanVerificationDraft | null> => draftKey.of(caseId).get();

export const clearHumanVerificationDraft = (caseId: string): Promise<void> =>
  draftKey.of(caseId).remove();
