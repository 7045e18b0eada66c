import { storedJson } from '@/base/storage/storedKey';

/** The last taps on notifications that were followed. */
export const followedTapsKey = storedJson<readonly string[]>(
  'orvanta:notifications:followed-taps',
  'phone',
);
