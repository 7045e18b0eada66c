import { keyedQueue } from '@/base/async';
import { isSame } from '@/base/fields';
import { hiddenMessages } from './hiddenMessages';
import { localKeyOf, toLocalMessages } from './localRecord';
import { incomingCopyRules, mergeCopies, storedCopyRules } from './mergeCopies';
import type { Merge } from './messageList';
import {
  isShort,
  mergeStored,
  newMessages,
  type OpenMessages,
  readMessages,
  readNewest,
  removeMessages,
  writeMessages,
} from './messageStorage';
import type { LocalMessage, MessageInput } from './records';
import { statusRank } from './status';
import { messagesKey } from './storedKeys';

export { localKeyOf, normalizeLocalMessage, toLocalMessages } from './localRecord';
export type { LocalMessage } from './records';

/** Calls for the same conversation run in order. */
const enqueue = keyedQueue();

/** The latest changed conversations stay in memory, so that the next message needs no reading. */
const openMessages = new Map<string, OpenMessages>();
const maxOpen = 3;

/** `taken` are the messages that were just added: `messages` has them now. */
type Listener = (messages: readonly LocalMessage[], taken: readonly MessageInput[]) => void;

/** Conversations that somebody follows. They stay in memory too. */
const followed = new Map<
  string,
  { listeners: Set<Listener>; newestPage: readonly LocalMessage[] }
>();

/** Calls back with the whole list after each change, before it is written to the storage. */
export function followLocalMessages(
  owner: string,
  conversation: string,
  listener: Listener,
): () => void {
  const name = localKeyOf(owner, conversation);
  const { listeners, newestPage } = followed.get(name) ?? { listeners: new Set(), newestPage: [] };
  followed.set(name, { listeners: listeners.add(listener), newestPage });
  return () => {
    listeners.delete(listener);
    if (!listeners.size) followed.delete(name);
  };
}

function tellFollowers(
  name: string,
  { list }: OpenMessages,
  taken: readonly MessageInput[] = [],
): void {
  for (const listener of followed.get(name)?.listeners ?? []) listener(list.messages, taken);
}

async function openList(name: string, conversation: string): Promise<OpenMessages> {
  const open = openMessages.get(name) ?? (await readOpen(name, conversation));
  openMessages.delete(name);
  openMessages.set(name, open);
  const oldest = [...openMessages.keys()].find((one) => !followed.has(one));
  if (openMessages.size > maxOpen && oldest !== undefined) openMessages.delete(oldest);
  return open;
}

/** Followers keep the objects that they have of the newest page, and draw nothing again. */
async function readOpen(name: string, conversation: string): Promise<OpenMessages> {
  const open = await readMessages(name, conversation);
  for (const message of followed.get(name)?.newestPage ?? []) {
    open.list.add(message, (stored, known) => (isSame(stored, known) ? known : stored));
  }
  return open;
}

/** A change that can't be written stays in memory, and is written with the next one. */
const change = <Result>(
  owner: string,
  conversation: string,
  task: (open: OpenMessages, name: string) => Promise<Result>,
): Promise<Result> => {
  const name = localKeyOf(owner, conversation);
  return enqueue(name, async () => task(await openList(name, conversation), name));
};

/** All visible messages of a conversation on this phone, oldest first. */
export async function loadLocalMessages(
  owner: string,
  conversation: string,
): Promise<readonly LocalMessage[]> {
  if (!owner || !conversation) return [];
  const isHidden = await hiddenMessages(owner, conversation);
  const messages = await loadStoredMessages(owner, conversation);
  return isHidden ? messages.filter((message) => !isHidden(message)) : messages;
}

/** Includes the messages that an ended relationship hides. */
export function loadStoredMessages(
  owner: string,
  conversation: string,
): Promise<readonly LocalMessage[]> {
  const name = localKeyOf(owner, conversation);
  return enqueue(name, async () => {
    const { list } = openMessages.get(name) ?? (await readMessages(name, conversation));
    return list.messages;
  });
}

/** All visible messages. They stay in memory, so that the next one is saved quickly. */
export const openLocalMessages = (
  owner: string,
  conversation: string,
): Promise<readonly LocalMessage[]> => upsertLocalMessages(owner, conversation, []);

interface NewestMessages {
  messages: readonly LocalMessage[];
  /** The conversation has no others. */
  isWhole: boolean;
  /** The relationship has ended before, so some messages may be hidden. */
  mayHide: boolean;
}

/** The newest messages: enough for a first screen or a preview, and fast for any length. */
export async function loadNewestMessages(
  owner: string,
  conversation: string,
): Promise<NewestMessages> {
  const name = localKeyOf(owner, conversation);
  const [newest, isHidden] = await Promise.all([
    openMessages.has(name) ? null : enqueue(name, () => readNewestPage(name, conversation)),
    hiddenMessages(owner, conversation),
  ]);
  const messages = newest ?? (await loadStoredMessages(owner, conversation));
  return {
    messages: isHidden ? messages.filter((message) => !isHidden(message)) : messages,
    isWhole: !newest,
    mayHide: isHidden !== null,
  };
}

async function readNewestPage(name: string, conversation: string) {
  const newest = await readNewest(name, conversation);
  const follower = followed.get(name);
  if (newest && follower) follower.newestPage = newest;
  return newest;
}

/**
 * Adds messages or merges them with their stored copies. Returns the whole list, in which unchanged
 * messages stay the same objects. With `marksFailure` "failed", which otherwise ranks lowest,
 * replaces "sending" and "queued".
 */
export const upsertLocalMessages = (
  owner: string,
  conversation: string,
  incoming: readonly MessageInput[],
  { marksFailure = false } = {},
): Promise<readonly LocalMessage[]> =>
  addMessages(owner, conversation, incoming, marksFailure ? mergeFailure : mergeIncoming);

/** Puts a message back as it was before a change that the server has refused. */
export async function undoLocalChange(
  owner: string,
  conversation: string,
  before: MessageInput,
): Promise<void> {
  await addMessages(owner, conversation, [before], (_, restored) => restored);
}

/** Adds messages of a backup. What the phone knows of a message is newer, and stays. */
export async function restoreLocalMessages(
  owner: string,
  conversation: string,
  restored: readonly MessageInput[],
): Promise<void> {
  await addMessages(owner, conversation, restored, mergeRestored);
}

async function addMessages(
  owner: string,
  conversation: string,
  incoming: readonly MessageInput[],
  merge: Merge,
): Promise<readonly LocalMessage[]> {
  if (!owner) {
    const { list } = newMessages();
    for (const message of toLocalMessages(conversation, incoming)) list.add(message, merge);
    return list.messages;
  }
  const isHidden = await hiddenMessages(owner, conversation);
  return change(owner, conversation, async (open, name) => {
    const { list } = open;
    const wasShort = isShort(list);
    const hidden = isHidden ? list.messages.filter(isHidden) : [];
    for (const message of hidden) list.remove(message);
    const changed = new Map<string, LocalMessage>();
    let isRearranged = hidden.length > 0;
    for (const message of toLocalMessages(conversation, incoming)) {
      const added = list.add(message, merge);
      if (!added) continue;
      changed.set(added.stored.id, added.stored);
      // The words of a deleted message mustn't stay in another entry of the storage.
      isRearranged ||= added.hasReplaced || added.stored.deleted === true;
    }
    tellFollowers(name, open, incoming);
    const isWhole = isRearranged || (wasShort && changed.size > 0);
    if (isWhole || changed.size || open.isBehind) {
      await writeMessages(name, open, isWhole ? 'whole' : changed.values());
    }
    return list.messages;
  });
}

const mergeIncoming: Merge = (earlier, later) => mergeCopies(earlier, later, incomingCopyRules);

/** A deleted message stays deleted, whichever copy says so. */
function mergeRestored(known: LocalMessage, restored: LocalMessage): LocalMessage {
  if (known.deleted || known.expired) return known;
  return restored.deleted || restored.expired
    ? mergeCopies(known, restored, storedCopyRules)
    : mergeCopies(restored, known, storedCopyRules);
}

/** A message that has reached the server meanwhile hasn't failed. */
const mergeFailure: Merge = (earlier, later) =>
  statusRank(earlier.status) < statusRank('sent')
    ? { ...mergeIncoming(earlier, later), status: 'failed' }
    : earlier;

/** Forgets a message that nobody else has. */
export async function removeLocalMessage(
  owner: string,
  conversation: string,
  id: string,
): Promise<void> {
  await change(owner, conversation, async (open, name) => {
    const message = open.list.messages.findLast((one) => one.id === id);
    if (!message) return;
    open.list.remove(message);
    tellFollowers(name, open);
    await writeMessages(name, open, 'whole');
  });
}

/** Replaces all messages of a conversation. */
export async function saveLocalMessages(
  owner: string,
  conversation: string,
  messages: readonly MessageInput[],
): Promise<void> {
  if (!owner || !conversation) return;
  await change(owner, conversation, async (open, name) => {
    open.list = newMessages().list;
    for (const message of toLocalMessages(conversation, messages))
      open.list.add(message, mergeStored);
    tellFollowers(name, open);
    await writeMessages(name, open, 'whole');
  });
}

export async function deleteLocalConversationMessages(
  owner: string,
  conversation: string,
): Promise<void> {
  if (!owner || !conversation) return;
  const name = localKeyOf(owner, conversation);
  await enqueue(name, async () => {
    openMessages.delete(name);
    const follower = followed.get(name);
    if (follower) follower.newestPage = [];
    tellFollowers(name, newMessages());
    await removeMessages(name);
  });
}

/** One key per conversation. */
export async function listLocalMessageKeys(owner: string): Promise<string[]> {
  if (!owner) return [];
  const conversations = await messagesKey.idsAfter(owner);
  return conversations.map((conversation) => messagesKey.name + localKeyOf(owner, conversation));
}

/** The reference of the conversation that a key belongs to. */
export const conversationOfKey = (key: string): string => key.slice(key.lastIndexOf(':') + 1);
