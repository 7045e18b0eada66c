import { keyValue } from '@/platform/keyValue';
import { readOrSetAside } from '../phoneStorage/ownedList';
import type { MessageInput, LocalMessage } from './records';
import { normalizeLocalMessage } from './localRecord';
import { betweenStored, mergeCopies } from './mergeCopies';
import { MessageList } from './messageList';

/** One list lies under this and its name: the owner's id, a colon and the conversation. */
export const messagesPrefix = 'orvanta:chat:messages:v1:';

/** Up to this length a list is written whole each time. */
const shortList = 64;

/**
 * Of a longer list only the latest changes are written, into the first of these texts. When that
 * one holds too many messages it is poured into the next, and the last one into the list itself.
 * So a new message costs about the same in every conversation.
 */
const mostChanges = [16, 512];

const changesKey = (name: string, place: number) =>
  `orvanta:chat:messages:changes:v1:${place}:${name}`;

/** The messages of a conversation in memory. */
export interface OpenMessages {
  list: MessageList;
  /** What the texts of changes hold, by message id. */
  changes: Map<string, LocalMessage>[];
}

export const newMessages = (): OpenMessages => ({
  list: new MessageList(),
  changes: mostChanges.map(() => new Map()),
});

export async function readMessages(name: string, conversation: string): Promise<OpenMessages> {
  const keys = [messagesPrefix + name, ...mostChanges.map((_, place) => changesKey(name, place))];
  const [whole = [], ...changes] = await Promise.all(keys.map(readOrSetAside));
  const open = newMessages();
  for (const message of whole) {
    const local = normalizeLocalMessage(conversation, message as MessageInput);
    if (local) open.list.add(local, mergeStored);
  }
  // The first text holds the latest changes.
  for (const place of [...changes.keys()].reverse()) {
    for (const message of changes[place] ?? []) {
      const local = normalizeLocalMessage(conversation, message as MessageInput);
      const added = local && open.list.add(local, (_, later) => later);
      if (added) open.changes[place]?.set(added.stored.id, added.stored);
    }
  }
  return open;
}

export const mergeStored = (earlier: LocalMessage, later: LocalMessage) =>
  mergeCopies(earlier, later, betweenStored);

export async function writeChanges(
  name: string,
  open: OpenMessages,
  changed: Iterable<LocalMessage>,
): Promise<void> {
  let poured = changed;
  for (const [place, changes] of open.changes.entries()) {
    if (open.list.sorted.length <= shortList) break;
    for (const message of poured) changes.set(message.id, message);
    poured = changes.values();
    if (changes.size > (mostChanges[place] ?? 0)) continue;
    await keyValue.set(changesKey(name, place), JSON.stringify([...poured]));
    return removeChanges(name, open, place);
  }
  await writeWhole(name, open);
}

export async function writeWhole(name: string, open: OpenMessages): Promise<void> {
  await keyValue.set(messagesPrefix + name, JSON.stringify(open.list.sorted));
  await removeChanges(name, open);
}

/** Removes the texts whose content has been poured on. */
async function removeChanges(name: string, { changes }: OpenMessages, end = changes.length) {
  for (const [place, poured] of changes.slice(0, end).entries()) {
    if (poured.size) await keyValue.remove(changesKey(name, place));
    poured.clear();
  }
}

export async function removeMessages(name: string): Promise<void> {
  const keys = [messagesPrefix + name, ...mostChanges.map((_, place) => changesKey(name, place))];
  await Promise.all(keys.map((key) => keyValue.remove(key)));
}
