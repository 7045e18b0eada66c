import { markPastGroupMessage, unsendGroupMessage } from '@/areas/groups/groupService';
import { openLocalMessages, undoLocalChange } from '@/areas/messages/localMessages';
import type { LocalMessage } from '@/areas/messages/records';
import {
  softDeleteMessage,
  updateMessagePatch,
} from '@/areas/messages/repositories/messagesRepository';
import { isWaiting } from '@/areas/messages/status';
import { keyedQueue } from '@/base/async';
import { fieldsOf } from '@/base/fields';
import { ownedList } from '@/base/storage/ownedList';
import { hasOnlineAccess } from '@/server/access';
import { isTransientNetworkError } from '@/server/requestErrors';
import type { ChatRef } from '../chat.types';
import { removeStoredFiles } from '../messages/storedFiles';
import { deliveryOf } from '../sending/deliver';
import { nextPass } from '../sending/nextPass';
import { changesKey, type MessageChange } from '../storedKeys';

const waitingChanges = ownedList(changesKey, (stored) => stored as MessageChange[]);

/** How many deletions and edits this phone has yet to send. */
export const countWaitingChanges = async (me: string): Promise<number> =>
  (await waitingChanges.load(me)).length;

/** Changes go out one after another, also when several are made at once. */
const enqueue = keyedQueue();

/** The screens that wait for the outcome of their change, by its id, with the server's refusal. */
const refusals = new Map<string, unknown>();

let changeCount = 0;

/**
 * Sends a change that the phone shows already, or keeps it until there is a connection. Rejects with
 * the server's refusal; the message is then as it was.
 */
export async function sendChange(
  { me, conversationId, isGroup }: ChatRef,
  message: LocalMessage,
  { patch, before }: Pick<MessageChange, 'patch' | 'before'>,
): Promise<void> {
  changeCount += 1;
  const id = `${Date.now()}-${changeCount}`;
  refusals.set(id, null);
  try {
    await waitingChanges.change(me, (changes) => [
      ...changes,
      { id, conversationId, isGroup, messageId: message.id, patch, before },
    ]);
    if (!(await sendChanges(me))) nextPass.plan();
    const refusal = refusals.get(id);
    if (refusal) throw refusal;
  } finally {
    refusals.delete(id);
  }
}

/** Sends what waits, in the order in which it was done. True when nothing is left. */
export const sendChanges = (me: string): Promise<boolean> =>
  enqueue(me, async () => {
    /** A message keeps the order of its changes. */
    const held = new Set<string>();
    for (const change of await waitingChanges.load(me)) {
      if (!hasOnlineAccess()) return false;
      if (held.has(change.messageId)) continue;
      const outcome = await attempt(me, change);
      if (outcome === 'offline') return false;
      if (outcome === 'unsent') held.add(change.messageId);
      else await waitingChanges.change(me, (all) => all.filter(({ id }) => id !== change.id));
    }
    return !held.size;
  });

async function attempt(me: string, change: MessageChange): Promise<'done' | 'offline' | 'unsent'> {
  const { conversationId, isGroup, messageId, patch, before } = change;
  const find = async () =>
    (await openLocalMessages(me, conversationId)).find(({ id }) => id === messageId);
  let message = await find();
  if (message && isWaiting(message)) {
    if (!message.deleted) return 'unsent';
    // It may be on its way, and is then taken back where it arrives.
    await deliveryOf(me, messageId);
    message = await find();
  }
  if (!message) return 'done';
  const serverId = message.supabaseId || message.id;
  try {
    if (patch && fieldsOf(message).historyTransferred) {
      await markPastGroupMessage(conversationId, message.id, patch);
    } else if (patch) await updateMessagePatch(serverId, patch);
    else if (isGroup) await unsendGroupMessage(serverId);
    else await softDeleteMessage(serverId);
  } catch (error) {
    if (isTransientNetworkError(error) || !hasOnlineAccess()) return 'offline';
    // What the server never had is decided by the phone alone.
    if (!isWaiting(message) && message.status !== 'failed') {
      console.warn('[ChatView] a change of a message was refused', error);
      if (refusals.has(change.id)) refusals.set(change.id, error);
      await undoLocalChange(me, conversationId, { ...message, ...before });
      return 'done';
    }
  }
  if (patch) return 'done';
  return (await removeStoredFiles({ me, conversationId }, [before])) ? 'done' : 'offline';
}
