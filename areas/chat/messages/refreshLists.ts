import type { ChatSession } from '../chat.types';
import { maxSendDelay } from '../sending/transmit';
import type { LocalChatMessage } from './shownMessages';
import { visibleMessagesOf, visibleToMember } from './visibility';

const isSameList = <Item>(one: Item[], other: Item[]) =>
  one.length === other.length && one.every((item, index) => item === other[index]);

const isWaiting = ({ status }: LocalChatMessage) => status === 'sending' || status === 'queued';

/**
 * Puts those that wait where the server will: in a group behind all others, in a direct chat among
 * those of the last minute. So nothing moves while they go out.
 */
function inPlace(messages: LocalChatMessage[], isGroup: boolean): LocalChatMessage[] {
  const earliest = isGroup ? Number.MAX_SAFE_INTEGER : Date.now() - maxSendDelay;
  const timeOf = (one: LocalChatMessage) => (isWaiting(one) ? Math.max(one.ts, earliest) : one.ts);
  return messages.sort((one, other) => timeOf(one) - timeOf(other));
}

/** Brings the state's lists up to date. Those that are the same as before stay the same. */
export function refreshLists({ me, isGroup, shown, store }: ChatSession): void {
  const state = store.getState();
  const isMessageVisibleToMember = visibleToMember(isGroup, state.membershipState);
  const isThere = (message: LocalChatMessage) =>
    !message.expired && isMessageVisibleToMember(message);
  const asDrawn = (message: LocalChatMessage) => shown.asDrawn(message);
  const loaded = inPlace(shown.loaded().filter(isThere).map(asDrawn), isGroup);
  const messages = isSameList(loaded, state.messages) ? state.messages : loaded;
  // A search looks at everything, loaded or not.
  const searched = state.searchQuery.trim() ? shown.since(-Infinity).filter(isThere) : messages;
  const found = visibleMessagesOf(me, searched, state.searchQuery);
  const visibleMessages = isSameList(found, state.visibleMessages) ? state.visibleMessages : found;
  const hasOlderMessages = shown.hasOlder();
  const next = { messages, visibleMessages, hasOlderMessages };
  if (Object.entries(next).some(([name, value]) => state[name as keyof typeof next] !== value)) {
    store.setState(next);
  }
}
