import { localKeyOf, upsertLocalMessages } from '@/areas/messages/localMessages';
import type { ChatRef } from '../chat.types';
import type { LocalChatMessage } from './shownMessages';

/** `stored` has all of the conversation's messages, or is null when saving failed. */
type Listener = (messages: LocalChatMessage[], stored: LocalChatMessage[] | null) => void;

const listeners = new Map<string, Set<Listener>>();

/** All messages on the phone. They stay in memory, so that the next one is saved quickly. */
export const loadAllMessages = ({ me, conversationId }: ChatRef): Promise<LocalChatMessage[]> =>
  upsertLocalMessages(me, conversationId, []);

/**
 * Saves messages, merged with their earlier copies. Listeners hear of them even when that fails.
 * With `marksFailure`, "failed" may replace "sending" and "queued".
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
