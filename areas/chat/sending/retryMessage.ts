import type { ChatMessage, LocalMessage } from '@/areas/messages/records';
import type { ChatSession } from '../chat.types';
import { showAndSave } from '../messages/showAndSave';
import { deliverMessage } from './deliver';
import { noteUnsent } from './outbox';

/** Sends a failed or queued message again. */
export async function retryMessage(chat: ChatSession, { id }: ChatMessage): Promise<void> {
  const message = chat.shown.loaded().find((one) => one.id === id);
  if (!message) return;
  const again: LocalMessage = {
    ...message,
    status: 'sending',
    failed: false,
    retryingAt: Date.now(),
    // It may have failed because a mentioned person has left.
    mentionTokens: [],
  };
  await Promise.all([showAndSave(chat, [again]), noteUnsent(chat)]).catch((error) => {
    console.warn('[ChatView] retried message could not be stored', error);
  });
  await deliverMessage(chat, again);
}
