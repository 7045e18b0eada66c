import { loadStoredMessages, openLocalMessages } from '@/areas/messages/localMessages';
import type { LocalMessage } from '@/areas/messages/records';
import { willBeSent } from '@/areas/messages/status';
import { singleFlight } from '@/base/async';
import { fieldsOf } from '@/base/fields';
import { ownedList } from '@/base/storage/ownedList';
import { hasOnlineAccess, onOnlineAccess } from '@/server/access';
import { sendChanges } from '../actions/changes';
import type { ChatRef } from '../chat.types';
import { unsentKey } from '../storedKeys';
import { deliverMessage } from './deliver';
import { nextPass, passInterval } from './nextPass';
import { uploads } from './uploads';

/** Conversations that may have unsent messages. Only these are checked. */
const waitingChats = ownedList(unsentKey, (stored) =>
  stored.map((value) => {
    const { conversationId, isGroup, contactUid } = fieldsOf(value);
    return {
      conversationId: String(conversationId),
      isGroup: isGroup === true,
      contactUid: String(contactUid ?? ''),
    };
  }),
);

/**
 * How often `noteUnsent` was called for each conversation: a new message during a pass must not be
 * forgotten.
 */
const notes = new Map<string, number>();

/** The conversations that are stored in the list, so that not each message writes it again. */
const listed = new Map<string, Promise<unknown>>();

/** Call it before sending, so that the outbox finds the message if the app is closed. */
export async function noteUnsent(chat: ChatRef): Promise<void> {
  const { conversationId } = chat;
  notes.set(conversationId, (notes.get(conversationId) ?? 0) + 1);
  const listing = listed.get(conversationId) ?? list(chat);
  listed.set(conversationId, listing);
  try {
    await listing;
  } catch (error) {
    listed.delete(conversationId);
    throw error;
  }
  nextPass.plan();
}

const list = ({ me, conversationId, isGroup, contactUid }: ChatRef) =>
  waitingChats.change(me, (chats) => [
    ...chats.filter((chat) => chat.conversationId !== conversationId),
    { conversationId, isGroup, contactUid },
  ]);

const isUnsent = ({ id, status, encryptedPreview, deleted }: LocalMessage): boolean => {
  if (deleted) return false;
  if (status === 'queued') return true;
  // The app was closed while sending, unless the message's file is on its way now.
  if (status === 'sending') return !uploads.getState().has(id);
  // Stored on the server, but its push hasn't gone out.
  return status === 'sent' && Boolean(encryptedPreview);
};

export const findUnsent = (me: string, messages: readonly LocalMessage[]): LocalMessage[] =>
  messages.filter((message) => message.senderOvUserId === me && isUnsent(message));

/** How many messages this phone has yet to send. */
export async function countUnsent(me: string): Promise<number> {
  let count = 0;
  for (const { conversationId } of await waitingChats.load(me)) {
    count += (await loadStoredMessages(me, conversationId)).filter(willBeSent).length;
  }
  return count;
}

/** Sends the conversation's unsent messages, oldest first. True when none is left. */
async function flushQueuedMessages(chat: ChatRef): Promise<boolean> {
  const tried = new Set<string>();
  for (;;) {
    // Read again each time: the person may be sending meanwhile.
    const unsent = findUnsent(chat.me, await openLocalMessages(chat.me, chat.conversationId));
    const next = unsent.find(({ id }) => !tried.has(id));
    if (!next || !(await deliverMessage(chat, next))) return !unsent.length;
    tried.add(next.id);
  }
}

/** One pass over all conversations. A blocked one doesn't hold up the others. True when none is left. */
async function sendWaiting(me: string): Promise<boolean> {
  for (const waiting of await waitingChats.load(me)) {
    const { conversationId } = waiting;
    const noted = notes.get(conversationId);
    const isDone = await flushQueuedMessages({ me, ...waiting });
    if (!isDone || notes.get(conversationId) !== noted) continue;
    listed.delete(conversationId);
    await waitingChats.change(me, (chats) =>
      chats.filter((one) => one.conversationId !== conversationId),
    );
  }
  return !(await waitingChats.load(me)).length;
}

/**
 * Sends unsent messages now and when the app comes online, and at intervals while some are left.
 * Returns the function that ends it.
 */
export function startOutbox(me: string): () => void {
  // Another person's list, or one that was removed from the phone since.
  listed.clear();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const pass = singleFlight(async () => {
    const isSent = await sendWaiting(me);
    // After the messages: a change may be of one that has only now arrived there.
    return (await sendChanges(me)) && isSent;
  });
  const plan = () => {
    timer ??= setTimeout(run, passInterval);
  };

  async function run(): Promise<void> {
    clearTimeout(timer);
    timer = undefined;
    if (!hasOnlineAccess()) return;
    const isDone = await pass().catch((error) => {
      console.warn('[ChatView] outbox pass failed', error);
      return false;
    });
    if (!isDone) nextPass.plan();
  }

  const stopWatching = onOnlineAccess(run);
  nextPass.plan = plan;
  void run();
  return () => {
    clearTimeout(timer);
    nextPass.plan = () => {};
    stopWatching();
  };
}
