import { storedText } from '@/base/storage/storedKey';

/** Whoever signs out is taken out of it; the preferences stay. */
export const appStoreKey = storedText('orvanta-store', 'phone', 'appPreferences');
