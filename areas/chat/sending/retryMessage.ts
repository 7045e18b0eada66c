import { toLocalMessages } from '@/areas/messages/localMessages';
import type { ChatMessage } from '@/areas/messages/records';
import type { ChatSession } from '../chat.types';
import { showAndSave } from '../messages/showAndSave';
import { deliverMessage } from './deliver';
import { noteUnsent } from './outbox';

/** Sends a failed or queued message again, as it was encrypted. */
export async function retryMessage(chat: ChatSession, message: ChatMessage): Promise<void> {
  // The drawn copy may be older than the encrypted one.
  const latest = chat.shown.loaded().find(({ id }) => id === message.id) ?? message;
  const again = { ...latest, status: 'sending' as const, failed: false, retryingAt: Date.now() };
  // Without mentions: it may have failed because a mentioned person has left.
  const [kept] = toLocalMessages(chat.conversationId, [{ ...again, mentionTokens: [] }]);
  if (!kept) return;
  await Promise.all([showAndSave(chat, [kept]), noteUnsent(chat)]).catch((error) => {
    console.warn('[ChatView] retried message could not be stored', error);
  });
  await deliverMessage(chat, kept);
}
