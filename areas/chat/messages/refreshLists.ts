import type { ChatMessage, LocalMessage, ReplyQuote } from '@/areas/messages/records';
import { isWaiting, willBeSent } from '@/areas/messages/status';
import { serverNow } from '@/server/clock';
import type { ChatSession } from '../chat.types';
import { maxSendDelay } from '../sending/transmit';
import type { ShownMessages } from './shownMessages';
import { visibleMessagesOf, visibleToMember } from './visibility';

const isSameList = <Item>(one: Item[], other: Item[]) =>
  one.length === other.length && one.every((item, index) => item === other[index]);

/**
 * Sorts unsent messages to where the server will place them, so that nothing moves when they go
 * out: in a group after all others, in a direct chat among those of the last minute.
 */
function sortUnsent(messages: LocalMessage[], isGroup: boolean): LocalMessage[] {
  if (!messages.some(willBeSent)) return messages;
  const earliest = isGroup ? Number.MAX_SAFE_INTEGER : serverNow() - maxSendDelay;
  const timeOf = (one: LocalMessage) => (willBeSent(one) ? Math.max(one.ts, earliest) : one.ts);
  return messages.sort((one, other) => timeOf(one) - timeOf(other));
}

/** What was deleted is no longer selected, whoever did it. */
function stillSelected(selected: string[], listAll: () => readonly ChatMessage[]): string[] {
  if (!selected.length) return selected;
  const present = new Set(
    listAll()
      .filter(({ deleted }) => !deleted)
      .map(({ id }) => id),
  );
  const left = selected.filter((id) => present.has(id));
  return isSameList(left, selected) ? selected : left;
}

/** A message that stays in sight shows what has become of it. Null once it was deleted. */
function latestOf<Held extends ChatMessage | ReplyQuote>(
  shown: ShownMessages,
  held: Held | null,
): Held | ChatMessage | null {
  if (!held) return null;
  const latest = shown.find(held.id);
  return latest?.deleted || latest?.expired ? null : (latest ?? held);
}

/**
 * Rebuilds the state's lists. Unchanged lists keep their identity, so that nothing is drawn again.
 */
export function refreshLists({ me, isGroup, shown, store }: ChatSession): void {
  const state = store.getState();
  const isMessageVisibleToMember = visibleToMember(isGroup, state.membershipState);
  // What waits has the time of this phone's clock, which may be off.
  const isThere = (message: LocalMessage) =>
    !message.expired && (isWaiting(message) || isMessageVisibleToMember(message));
  const loaded = sortUnsent(shown.loaded().filter(isThere), isGroup);
  const messages = isSameList(loaded, state.messages) ? state.messages : loaded;
  // A search covers all messages, loaded or not.
  const searched = state.searchQuery.trim() ? shown.since(-Infinity).filter(isThere) : messages;
  const found = visibleMessagesOf(me, searched, state.searchQuery);
  const visibleMessages = isSameList(found, state.visibleMessages) ? state.visibleMessages : found;
  const hasOlderMessages = shown.hasOlder();
  const selectedMessageIds = stillSelected(state.selectedMessageIds, () =>
    shown.since(-Infinity).filter(isThere),
  );
  const next = {
    messages,
    visibleMessages,
    hasOlderMessages,
    selectedMessageIds,
    pinnedMessage: latestOf(shown, state.pinnedMessage),
    replyTarget: latestOf(shown, state.replyTarget),
  };
  if (Object.entries(next).some(([name, value]) => state[name as keyof typeof next] !== value)) {
    store.setState(next);
  }
}
