import { toLocalMessages } from '@/areas/messages/localMessages';
import type { ChatMessage } from '@/areas/messages/records';
import type { ChatSession } from '../chat.types';
import { showAndSave } from '../messages/showAndSave';
import { deliverMessage } from './deliver';
import { noteUnsent } from './outbox';

/** Sends a failed or waiting message again, as it was encrypted. */
export async function retryMessage(chat: ChatSession, message: ChatMessage): Promise<void> {
  // What is drawn may be from before it was encrypted.
  const latest = chat.shown.loaded().find(({ id }) => id === message.id) ?? message;
  const again = { ...latest, status: 'sending' as const, failed: false, retryingAt: Date.now() };
  // It may have failed because somebody whom it mentions has left.
  const [kept] = toLocalMessages(chat.conversationId, [{ ...again, mentionTokens: [] }]);
  if (!kept) return;
  await Promise.all([showAndSave(chat, [kept]), noteUnsent(chat)]).catch((error) => {
    console.warn('[ChatView] retried message could not be stored', error);
  });
  await deliverMessage(chat, kept);
}
