import type { HumanVerificationClaims } from '@/contract/verification/records';
import { draftKey } from '../storedKeys';

/** Answers that weren't sent to the server yet, and the page where the person stopped. */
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
): Promise<void> =>
  draftKey.of(caseId).set(JSON.stringify({ ...draft, updatedAt: new Date().toISOString() }));

/** Null if there is none, or if it can't be read. */
export async function loadHumanVerificationDraft(
  caseId: string,
): Promise<HumanVerificationDraft | null> {
  try {
    return JSON.parse((await draftKey.of(caseId).get()) ?? 'null');
  } catch {
    return null;
  }
}

export const clearHumanVerificationDraft = (caseId: string): Promise<void> =>
  draftKey.of(caseId).remove();
