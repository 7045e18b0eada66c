import type { Fields } from '@/base/fields';
import { storedJson } from '@/base/storage/storedKey';

/** One list for every person who uses the phone. */
export const recentCallsKey = storedJson<Fields[]>(
  'orvanta:calls:history:v1:',
  'account',
  'callHistory',
);

/** The call that this phone is in, for each person, and when it last was. */
export const interruptedCallKey = storedJson<{ callId: string; markedAt: number }>(
  'orvanta:calls:current:',
  'account',
);
