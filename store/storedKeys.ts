import { storedText } from '@/base/storage/storedKey';

/** Sign-out removes the person from it. The preferences stay. */
export const appStoreKey = storedText('orvanta-store', 'phone', 'appPreferences');
