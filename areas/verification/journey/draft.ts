import { keyedQueue } from '@/base/async';
import { isFields } from '@/base/fields';
import type { HumanVerificationClaims } from '@/contract/verification';
import { keyValue } from '@/platform/storage/keyValue';

/** Answers that the server doesn't have yet, and where the person was among the questions. */
export interface HumanVerificationDraft {
  phase: 'consent' | 'claims' | 'review';
  consentIndex: number;
  claimIndex: number;
  claims: HumanVerificationClaims;
  /** ISO 8601 */
  updatedAt: string;
}

const keyOf = (caseId: string) => `orvanta:human-verification:draft:${caseId}`;

/** Every letter is saved, and the last one has to stay; or nothing, once the draft is cleared. */
const inOrder = keyedQueue();

export const saveHumanVerificationDraft = (
  caseId: string,
  draft: Omit<HumanVerificationDraft, 'updatedAt'>,
): Promise<void> =>
  inOrder(caseId, () =>
    keyValue.set(keyOf(caseId), JSON.stringify({ ...draft, updatedAt: new Date().toISOString() })),
  );

export const clearHumanVerificationDraft = (caseId: string): Promise<void> =>
  inOrder(caseId, () => keyValue.remove(keyOf(caseId)));

/** Null when there is none. One that can't be read is removed. */
export async function loadHumanVerificationDraft(
  caseId: string,
): Promise<HumanVerificationDraft | null> {
  const text = await inOrder(caseId, () => keyValue.get(keyOf(caseId)));
  if (!text) return null;
  try {
    const draft: unknown = JSON.parse(text);
    return isFields(draft) ? (draft as unknown as HumanVerificationDraft) : null;
  } catch {
    await clearHumanVerificationDraft(caseId);
    return null;
  }
}
