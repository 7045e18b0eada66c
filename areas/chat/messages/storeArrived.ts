/*
 * Goes through the server's messages page by page, reads the rows that the phone doesn't have and
 * stores them before it asks for the next page.
 */
import { loadStoredMessages, upsertLocalMessages } from '@/areas/messages/localMessages';
import { localMessageServerIds } from '@/areas/messages/localRecord';
import type { MessageInput } from '@/areas/messages/records';
import { chatRefOf } from '../chatRef';
import { fetchPage } from './history';
import { readRows } from './takeRevisions';

/** Stores what has arrived in a chat since this phone has last opened it. Nothing counts as read. */
export async function storeArrived(me: string, conversationId: string): Promise<void> {
  const chat = chatRefOf(me, conversationId);
  const stored = await loadStoredMessages(me, conversationId);
  const known = new Set(stored.flatMap(localMessageServerIds));
  let last: MessageInput | undefined;
  for (;;) {
    const { rows, isFull } = await fetchPage(chat, last);
    // A page may repeat the row that it was asked from.
    const arrived = rows.filter(({ id }) => id !== last?.id && !known.has(String(id)));
    await upsertLocalMessages(me, conversationId, await readRows(chat, arrived));
    // A full page without anything new ends the walk too.
    if (!isFull || !arrived.length) return;
    // The first row of this page is where the next fetch starts.
    [last] = rows;
  }
}
