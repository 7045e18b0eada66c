import type { LocalMessage } from '@/areas/messages/records';
import { withDeadline } from '@/base/async';
import type { ChatSession } from '../chat.types';
import { showAndSave } from '../messages/showAndSave';
import { noteUnsent } from './outbox';

const storeDeadline = 5000;

/** Shows a message and stores it. False if it can't be stored: it can still be sent. */
export async function saveUnsent(chat: ChatSession, message: LocalMessage): Promise<boolean> {
  const storing = Promise.all([showAndSave(chat, [message]), noteUnsent(chat)]);
  try {
    await withDeadline(storing, storeDeadline, 'Local message storage timed out');
    return true;
  } catch (error) {
    console.warn('[ChatView] outgoing message could not be stored', error);
    return false;
  }
}
