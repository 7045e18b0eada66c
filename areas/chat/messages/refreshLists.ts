import type { ChatMessage, LocalMessage } from '@/areas/messages/records';
import { serverNow } from '@/server/clock';
import type { ChatSession } from '../chat.types';
import { maxSendDelay } from '../sending/transmit';
import { messageMatchesReference } from './reference';
import { visibleMessagesOf, visibleToMember } from './visibility';

const isSameList = <Item>(one: Item[], other: Item[]) =>
  one.length === other.length && one.every((item, index) => item === other[index]);

const isWaiting = ({ status, deleted }: LocalMessage) =>
  !deleted && (status === 'sending' || status === 'queued');

/**
 * Sorts unsent messages to where the server will place them, so that nothing moves when they go
 * out: in a group after all others, in a direct chat among those of the last minute.
 */
function sortUnsent(messages: LocalMessage[], isGroup: boolean): LocalMessage[] {
  const earliest = isGroup ? Number.MAX_SAFE_INTEGER : serverNow() - maxSendDelay;
  const timeOf = (one: LocalMessage) => (isWaiting(one) ? Math.max(one.ts, earliest) : one.ts);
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
function latestOf<Shown extends { id: string }>(
  held: Shown | null,
  messages: readonly ChatMessage[],
): Shown | null {
  if (!held) return null;
  const latest = messages.find((one) => messageMatchesReference(one, held.id));
  return latest?.deleted || latest?.expired ? null : held;
}

/**
 * Rebuilds the state's lists. Unchanged lists keep their identity, so that nothing is drawn again.
 */
export function refreshLists({ me, isGroup, shown, store }: ChatSession): void {
  const state = store.getState();
  const isMessageVisibleToMember = visibleToMember(isGroup, state.membershipState);
  const isThere = (message: LocalMessage) => !message.expired && isMessageVisibleToMember(message);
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
    pinnedMessage: latestOf(state.pinnedMessage, messages),
    replyTarget: latestOf(state.replyTarget, messages),
  };
  if (Object.entries(next).some(([name, value]) => state[name as keyof typeof next] !== value)) {
    store.setState(next);
  }
}
