import { convId, directPairOf } from './directConversationKey';
import type { MessageInput } from './records';

type Listener = (owner: string) => void;

const listeners = new Set<Listener>();

/** Calls back when a backup has changed which conversations are on this phone. */
export function onMessagesRestored(listener: Listener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export function tellMessagesRestored(owner: string): void {
  for (const listener of listeners) listener(owner);
}

/** The fields of a message that name a person. */
const personNames = [
  ...['sender', 'senderUid', 'senderOvUserId', 'sender_uid', 'sender_user_id'],
  ...['receiverUid', 'receiverOvUserId', 'receiver_uid', 'receiver_user_id'],
];

/**
 * Turns the person's earlier account in a conversation into the one that opens it now. Other
 * conversations stay as they are.
 */
export function takeOver(
  owner: string,
  earlier: string,
  conversation: string,
  messages: readonly MessageInput[],
): { conversation: string; messages: readonly MessageInput[] } {
  if (!earlier || earlier === owner) return { conversation, messages };
  const pair = directPairOf(conversation);
  const peer = pair?.includes(earlier) && pair.find((id) => id !== earlier);
  const own = (message: MessageInput): MessageInput => {
    const people = personNames.filter((name) => message[name] === earlier);
    const names = Object.fromEntries(people.map((name) => [name, owner]));
    return { ...message, ...names, isFromEarlierAccount: true };
  };
  return {
    conversation: peer && peer !== owner ? convId(owner, peer) : conversation,
    messages: messages.map(own),
  };
}
