import type { Fields } from '@/base/fields';
import { storedJson } from '@/base/storage/storedKey';

/** One list for every person who uses the phone. */
export const recentCallsKey = storedJson<Fields[]>(
  'orvanta:calls:history:v1:',
  'account',
  'callHistory',
);
