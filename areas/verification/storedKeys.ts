import { storedJson } from '@/base/storage/storedKey';
import type { HumanVerificationDraft } from './journey/draft';

/** Answers that weren't sent to the server yet, by case id. */
export const draftKey = storedJson<HumanVerificationDraft>(
  'orvanta:human-verification:draft:',
  'session',
);
