import { storedFolder, storedJson, storedText } from '@/base/storage/storedKey';

/** Sign-out removes the person from it. The preferences stay. */
export const appStoreKey = storedText('orvanta-store', 'phone', 'appPreferences');

/** What people have typed and not sent yet, by person and form. */
export const draftsKey = storedJson<unknown>('orvanta:drafts:v1:', 'account');

/** Pictures and videos that wait with them. */
export const draftFolder = storedFolder('Orvanta/drafts', 'account');
