import { fieldsOf, firstOf, firstText } from '@/base/fields';
import { ownedList } from '@/base/storage/ownedList';
import type { ListedConversation } from '../records';

/** Records of older versions name the same values in snake_case only. */
function readRecord(stored: unknown): ListedConversation {
  const record = fieldsOf(stored);
  return {
    ...(record as ListedConversation),
    lastMessage: firstText(record, 'lastMessage', 'last_message'),
    lastTs: Number(firstOf(record, 'lastTs', 'last_ts')) || 0,
  };
}

/** What the list begins with at the next start. */
export const listCache = ownedList('orvanta:chat:conversation-list:v2:', (stored) =>
  stored.map(readRecord),
);
