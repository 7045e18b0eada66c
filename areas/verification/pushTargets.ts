import type { PushTargets } from '@/server/pushFields';

/** What the office has decided about somebody's case. */
export const verificationTargets: PushTargets = { human_verification: () => '/human-verification' };
