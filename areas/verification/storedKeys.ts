import { storedSecret } from '@/base/storage/storedKey';

/** Answers that weren't sent to the server yet, by case id. */
export const draftKey = storedSecret('orvanta.human-verification.draft.', 'account');
