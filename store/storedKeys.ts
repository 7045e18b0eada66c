import { storedText } from '@/base/storage/storedKey';

/** Signing out removes the person and keeps the preferences. */
export const appStoreKey = storedText('orvanta-store', 'phone', 'appPreferences');
