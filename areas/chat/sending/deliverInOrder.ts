import { openLocalMessages } from '@/areas/messages/localMessages';
import type { LocalMessage } from '@/areas/messages/records';
import type { ChatSession } from '../chat.types';
import { needsUpload } from '../media/attachment';
import { deliverMessage } from './deliver';
import { findUnsent } from './outbox';

/**
 * Sends a message, and before it those that were written earlier and have yet to go out, loaded or
 * not. False when it has to wait.
 */
export async function deliverInOrder(chat: ChatSession, message: LocalMessage): Promise<boolean> {
  const { me, conversationId, shown } = chat;
  const stored = await openLocalMessages(me, conversationId).catch(() => shown.loaded());
  for (const earlier of findUnsent(me, stored)) {
    // A file goes out by itself once it is uploaded.
    if (earlier.ts < message.ts && !needsUpload(earlier)) void deliverMessage(chat, earlier);
  }
  return deliverMessage(chat, message);
}
