import { storedJson } from '@/base/storage/storedKey';
import type { LocalMessage } from './records';

/**
 * One list lies under this, the owner's id and the conversation. It isn't all: backups and others read
 * and write it with the functions of localMessages.ts.
 */
export const messagesKey = storedJson<LocalMessage[]>(
  'orvanta:chat:messages:v1:',
  'account',
  'localMessages',
);
export const newestMessagesKey = storedJson<LocalMessage[]>(
  'orvanta:chat:messages:newest:v1:',
  'account',
);
export const messageChangesKey = storedJson<LocalMessage[]>(
  'orvanta:chat:messages:changes:v1:',
  'account',
);
