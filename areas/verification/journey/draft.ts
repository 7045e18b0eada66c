import type {
  HumanVerificationClaims,
  HumanVerificationProgress,
} from '@/contract/verification/records';
import { draftKey } from '../storedKeys';
import { emptyClaims } from './claimQuestions';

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
async function loadHumanVerificationDraft(caseId: string): Promise<HumanVerificationDraft | null> {
  try {
    return JSON.parse((await draftKey.of(caseId).get()) ?? 'null');
  } catch {
    return null;
  }
}

/** What the person has answered and not sent, with the page where they stopped. */
export async function draftFor({ case: { id }, claims, locked }: HumanVerificationProgress) {
  const draft = claims || locked ? null : await loadHumanVerificationDraft(id);
  if (!draft) return null;
  const { phase, consentIndex, claimIndex } = draft;
  return { phase, consentIndex, claimIndex, claims: { ...emptyClaims, ...draft.claims } };
}

export const clearHumanVerificationDraft = (caseId: string): Promise<void> =>
  draftKey.of(caseId).remove();
