import { localKeyOf, upsertLocalMessages } from '@/areas/messages/localMessages';
import type { ChatRef } from '../chat.types';
import type { LocalChatMessage } from './shownMessages';

/** `stored` is all that the phone keeps now, or null where it couldn't keep the messages. */
type Listener = (messages: LocalChatMessage[], stored: LocalChatMessage[] | null) => void;

const listeners = new Map<string, Set<Listener>>();

/** All that the phone keeps. It stays at hand, so that the next message is stored at once. */
export const loadAllMessages = ({ me, conversationId }: ChatRef): Promise<LocalChatMessage[]> =>
  upsertLocalMessages(me, conversationId, []);

/**
 * Keeps messages on the phone, merged with what is there. Whoever shows the conversation hears of
 * them even when that fails. `marksFailure` lets "failed" replace "sending" and "queued".
 */
export async function saveMessages(
  chat: ChatRef,
  messages: LocalChatMessage[],
  options?: { marksFailure?: boolean },
): Promise<void> {
  const { me, conversationId } = chat;
  let stored: LocalChatMessage[] | null = null;
  try {
    stored = await upsertLocalMessages(me, conversationId, messages, options);
  } finally {
    for (const listener of listeners.get(localKeyOf(me, conversationId)) ?? [])
      listener(messages, stored);
  }
}

export function onMessagesSaved(chat: ChatRef, listener: Listener): () => void {
  const name = localKeyOf(chat.me, chat.conversationId);
  const watching = listeners.get(name) ?? new Set();
  listeners.set(name, watching.add(listener));
  return () => {
    watching.delete(listener);
    if (!watching.size) listeners.delete(name);
  };
}
