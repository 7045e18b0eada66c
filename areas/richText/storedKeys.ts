import { storedText } from '@/base/storage/storedKey';

/** One for each person and conversation. */
export const draftKey = storedText('orvanta:chat:rich-draft:v1:', 'account');
