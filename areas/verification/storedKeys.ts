import { storedJson } from '@/base/storage/storedKey';
import type { HumanVerificationDraft } from './journey/draft';

/** Answers that the server doesn't have yet, by the case. */
export const draftKey = storedJson<HumanVerificationDraft>(
  'orvanta:human-verification:draft:',
  'session',
);
