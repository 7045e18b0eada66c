import type { StoredEntry } from '@/base/storage/storedKey';
import { normalizeLocalMessage } from './localRecord';
import { mergeCopies, storedCopyRules } from './mergeCopies';
import { MessageList } from './messageList';
import type { LocalMessage, MessageInput } from './records';
import { messageChangesKey, messagesKey, newestMessagesKey } from './storedKeys';

/** Lists up to this length are always written whole. */
const shortLength = 64;

export const isShort = ({ length }: MessageList): boolean => length <= shortLength;

/**
 * A longer list would be slow to write for each message. Changes go to the first of these smaller
 * entries instead. An entry that exceeds its limit is moved into the next one, and the last one
 * into the list.
 */
const maxChanges = [16, 64, 512];

/**
 * A chat opens with its newest messages. For a longer list they have an entry of their own, which
 * is rewritten when changes move past the first two entries.
 */
const newestLength = 40;
const smallEntries = 2;

const changesOf = (name: string, index: number) => messageChangesKey.of(String(index), name);

/** Damaged entries count as empty. */
async function readList(
  entry: StoredEntry<readonly LocalMessage[]>,
): Promise<readonly LocalMessage[]> {
  const stored = await entry.get();
  return Array.isArray(stored) ? stored : [];
}

const chunkSize = 500;

/** The messages of a conversation in memory. */
export interface OpenMessages {
  list: MessageList;
  /** The content of the entries of changes, by message id. */
  changes: Map<string, LocalMessage>[];
  /** There may be an entry for the newest messages. */
  hasNewest: boolean;
  /** The last write failed, so storage lacks some of the list. */
  isBehind: boolean;
}

export const newMessages = (): OpenMessages => ({
  list: new MessageList(),
  changes: maxChanges.map(() => new Map()),
  hasNewest: true,
  isBehind: false,
});

export async function readMessages(name: string, conversation: string): Promise<OpenMessages> {
  const [whole = [], ...changes] = await Promise.all(entriesOf(name).map(readList));
  const open = newMessages();
  for (const [index, message] of whole.entries()) {
    // Pause between chunks: the person may be typing.
    if (index % chunkSize === chunkSize - 1) await new Promise((resolve) => setTimeout(resolve));
    const local = normalizeLocalMessage(conversation, message as MessageInput);
    if (local) open.list.add(local, mergeStored);
  }
  // The first entry has the latest changes, so it is applied last.
  for (const index of [...changes.keys()].reverse()) {
    for (const message of changes[index] ?? []) {
      const local = normalizeLocalMessage(conversation, message as MessageInput);
      const added = local && open.list.add(local, (_, later) => later);
      if (added) open.changes[index]?.set(added.stored.id, added.stored);
    }
  }
  return open;
}

/** The newest messages, oldest first; null where they have no entry of their own. */
export async function readNewest(
  name: string,
  conversation: string,
): Promise<readonly LocalMessage[] | null> {
  const texts = [newestMessagesKey.of(name), changesOf(name, 1), changesOf(name, 0)];
  const [newest = [], ...changes] = await Promise.all(texts.map(readList));
  if (!newest.length) return null;
  // Already sorted and free of copies.
  if (!changes.some(({ length }) => length > 0)) return newest;
  const list = new MessageList();
  for (const message of [newest, ...changes].flat()) {
    const local = normalizeLocalMessage(conversation, message as MessageInput);
    if (local) list.add(local, (_, later) => later);
  }
  return list.newest(newestLength);
}

const entriesOf = (name: string) => [
  messagesKey.of(name),
  ...maxChanges.map((_, index) => changesOf(name, index)),
];

export const mergeStored = (earlier: LocalMessage, later: LocalMessage) =>
  mergeCopies(earlier, later, storedCopyRules);

/** Writes what has changed, or the whole list where changes alone don't say it. */
export async function writeMessages(
  name: string,
  open: OpenMessages,
  changed: Iterable<LocalMessage> | 'whole',
): Promise<void> {
  const isWhole = changed === 'whole' || open.isBehind;
  open.isBehind = true;
  await (isWhole ? writeWhole(name, open) : writeChanges(name, open, changed));
  open.isBehind = false;
}

async function writeChanges(
  name: string,
  open: OpenMessages,
  changed: Iterable<LocalMessage>,
): Promise<void> {
  let moved = changed;
  for (const [index, changes] of open.changes.entries()) {
    for (const message of moved) changes.set(message.id, message);
    moved = changes.values();
    if (changes.size > (maxChanges[index] ?? 0)) continue;
    await changesOf(name, index).set([...moved]);
    if (index >= smallEntries) await writeNewest(name, open);
    return removeChanges(name, open, index);
  }
  await writeWhole(name, open);
}

async function writeWhole(name: string, open: OpenMessages): Promise<void> {
  await messagesKey.of(name).set(open.list.messages);
  await writeNewest(name, open);
  await removeChanges(name, open);
}

async function writeNewest(name: string, open: OpenMessages): Promise<void> {
  const isLong = !isShort(open.list);
  if (isLong) await newestMessagesKey.of(name).set(open.list.newest(newestLength));
  else if (open.hasNewest) await newestMessagesKey.of(name).remove();
  open.hasNewest = isLong;
}

/**
 * Removes the entries that were moved on, the latest changes last: if the app ends in between, no
 * older change comes back.
 */
async function removeChanges(name: string, { changes }: OpenMessages, end = changes.length) {
  for (const [index, moved] of [...changes.slice(0, end).entries()].reverse()) {
    if (moved.size) await changesOf(name, index).remove();
    moved.clear();
  }
}

export async function removeMessages(name: string): Promise<void> {
  await Promise.all(
    [...entriesOf(name), newestMessagesKey.of(name)].map((entry) => entry.remove()),
  );
}
