import { procedure } from './procedures';

/** A person's newest bank account, with what the office has made of it. The rest is as in its table. */
export interface VerificationProfile {
  [name: string]: unknown;
  id: string;
  needsDecision: boolean;
  /** With which the bank's answer was compared. */
  ownerName: string | null;
  /** The last digits of the account's number. */
  latestAccountEnd: string | null;
}

/** All that wait, the oldest first, and then the newest of the others. */
export const listVerifications = procedure('console_list_verifications', {}).returns<
  VerificationProfile[]
>();

export type VerificationCount =
  'total' | 'personal' | 'business' | 'approved' | 'held' | 'rejected';

export const countVerifications = procedure('console_count_verifications', {}).returns<
  { id: VerificationCount; count: number }[]
>();
