import { storedJson } from '@/base/storage/storedKey';
import type { CallRecord } from '@/contract/calls';

/** One list for every person who uses the phone. */
export const recentCallsKey = storedJson<CallRecord[]>(
  'orvanta:calls:history:v1:',
  'account',
  'callHistory',
);
