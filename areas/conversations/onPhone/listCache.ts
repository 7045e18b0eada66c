import { fieldsOf, firstOf, firstText } from '@/base/fields';
import { ownedList } from '@/base/storage/ownedList';
import type { ListedConversation } from '../records';
import { conversationListKey } from '../storedKeys';

/** Records of older versions name the same values in snake_case only. */
function readRecord(stored: unknown): ListedConversation {
  const record = fieldsOf(stored);
  return {
    ...(record as ListedConversation),
    lastMessage: firstText(record, 'lastMessage', 'last_message'),
    lastTs: Number(firstOf(record, 'lastTs', 'last_ts')) || 0,
  };
}

export const listCache = ownedList(conversationListKey, (stored) => stored.map(readRecord));
