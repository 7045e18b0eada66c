import { storedJson } from '@/base/storage/storedKey';
import type { LocalMessage } from './records';

/**
 * One list per owner and conversation. Not the whole storage: read and write messages with
 * `localMessages.ts`.
 */
export const messagesKey = storedJson<readonly LocalMessage[]>(
  'orvanta:chat:messages:v1:',
  'account',
  'localMessages',
);
export const newestMessagesKey = storedJson<readonly LocalMessage[]>(
  'orvanta:chat:messages:newest:v1:',
  'account',
);
export const messageChangesKey = storedJson<readonly LocalMessage[]>(
  'orvanta:chat:messages:changes:v1:',
  'account',
);
