import { storedJson } from '@/base/storage/storedKey';
import type { ListedConversation } from './records';

/** What the list begins with at the next start. */
export const conversationListKey = storedJson<ListedConversation[]>(
  'orvanta:chat:conversation-list:v2:',
  'account',
);
