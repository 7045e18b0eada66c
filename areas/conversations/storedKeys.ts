import { storedJson } from '@/base/storage/storedKey';
import type { ListedConversation } from './records';

/** The rows that the list starts with. */
export const conversationListKey = storedJson<ListedConversation[]>(
  'orvanta:chat:conversation-list:v2:',
  'account',
);
