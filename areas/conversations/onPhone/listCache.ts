/*
 * Defines the stored conversation list of a person and brings its records into one shape as they
 * are read.
 */
import { fieldsOf, firstOf, firstText } from '@/base/fields';
import { ownedList } from '@/base/storage/ownedList';
import type { ListedConversation } from '../records';
import { conversationListKey } from '../storedKeys';

/** Older versions saved these fields in snake_case. */
function readRecord(stored: unknown): ListedConversation {
  // The spread comes first so that the converted fields win; a lastTs of '5' becomes 5, and one
  // that is no number 0.
  const record = fieldsOf(stored);
  return {
    ...(record as ListedConversation),
    lastMessage: firstText(record, 'lastMessage', 'last_message'),
    lastTs: Number(firstOf(record, 'lastTs', 'last_ts')) || 0,
  };
}

export const listCache = ownedList(conversationListKey, (stored) => stored.map(readRecord));
