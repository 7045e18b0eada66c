import type { Fields } from '@/base/fields';
import { storedJson } from '@/base/storage/storedKey';
import type { KeptEnd } from './engine/callEngine.types';

/** One list for every person who uses the phone. */
export const recentCallsKey = storedJson<Fields[]>(
  'orvanta:calls:history:v1:',
  'account',
  'callHistory',
);

/** For each person and call: what the server has yet to hear of its end. */
export const keptEndsKey = storedJson<KeptEnd[]>('orvanta:calls:ends:', 'account');
