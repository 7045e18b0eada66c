import { normalizeLocalMessage, upsertLocalMessages } from '@/areas/messages/localMessages';
import type { MessageInput } from '@/areas/messages/records';
import type { ChatPlace } from '../chat.types';
import { placeName } from '../placeName';
import type { KeptMessage } from './shownMessages';

/** `stored` is all that the phone keeps now, or null where it couldn't keep the messages. */
type Listener = (messages: KeptMessage[], stored: KeptMessage[] | null) => void;

const listeners = new Map<string, Set<Listener>>();

export const keptMessages = (place: ChatPlace, messages: readonly MessageInput[]): KeptMessage[] =>
  messages
    .map((message) => normalizeLocalMessage(place.conversationId, message))
    .filter((message) => message !== null);

/** All that the phone keeps. It stays at hand, so that the next message is stored at once. */
export const loadStored = ({ me, conversationId }: ChatPlace): Promise<KeptMessage[]> =>
  upsertLocalMessages(me, conversationId, []);

/**
 * Keeps messages on the phone, merged with what is there. Whoever shows the conversation hears of
 * them even when that fails. `marksFailure` lets "failed" replace "sending" and "queued".
 */
export async function storeMessages(
  place: ChatPlace,
  messages: KeptMessage[],
  options?: { marksFailure?: boolean },
): Promise<void> {
  const { me, conversationId } = place;
  let stored: KeptMessage[] | null = null;
  try {
    stored = await upsertLocalMessages(me, conversationId, messages, options);
  } finally {
    for (const listener of listeners.get(placeName(place)) ?? []) listener(messages, stored);
  }
}

export function onMessagesStored(place: ChatPlace, listener: Listener): () => void {
  const name = placeName(place);
  const watching = listeners.get(name) ?? new Set();
  listeners.set(name, watching.add(listener));
  return () => {
    watching.delete(listener);
    if (!watching.size) listeners.delete(name);
  };
}
