import type { LocalMessage } from '@/areas/messages/records';
import type { ChatSession } from '../chat.types';
import { needsUpload } from '../media/attachment';
import { deliverMessage } from './deliver';
import { findUnsent } from './outbox';

/**
 * Sends a message, and before it those that were written earlier and have yet to go out, loaded or
 * not. False when it has to wait.
 */
export function deliverInOrder(chat: ChatSession, message: LocalMessage): Promise<boolean> {
  for (const earlier of findUnsent(chat.me, chat.shown.waiting())) {
    // A file goes out by itself once it is uploaded.
    if (earlier.ts < message.ts && !needsUpload(earlier)) void deliverMessage(chat, earlier);
  }
  return deliverMessage(chat, message);
}
