import { handOnSeclusionKey } from '@/areas/groups/seclusion/seclusionKey';
import { followMemberships } from '@/areas/messages/memberships';
import { persistent } from '@/base/async';
import { ensureOrvantaDeviceId } from '@/base/crypto';
import type { Fields } from '@/base/fields';
import {
  listWaitingGroupPhones,
  listWaitingPhones,
  type WaitingPhones,
} from '@/contract/conversationKeys';
import { runProcedure } from '@/server/runProcedure';
import type { ChatRef } from '../chat.types';
import { chatRefOf } from '../chatRef';
import { publishKey, registerThisPhone } from './envelopes';
import { findKeys, openKeyRing } from './keyRing';

/** Milliseconds. */
const lateness = 60_000;

/**
 * Gives the keys of conversations to phones that were added later, so that they can read earlier
 * messages: now, and whenever there is a new one. Returns the function that ends it.
 */
export function startKeySharing(me: string): () => void {
  const changes = newChanges();
  const { run, stop } = persistent(() => shareKeys(me), '[ChatCrypto] keys could not be handed on');
  const stopFollowing = followMemberships(me, {
    onChange(row) {
      if (row && changes.isNew(row)) void run();
    },
    onGap: run,
  });
  return () => {
    stop();
    stopFollowing();
  };
}

/** Changes of members or their phones. The row itself changes with each message, too. */
function newChanges() {
  const seen = new Map<unknown, unknown>();
  let latest = 0;
  return {
    isNew({ conversation_id, members_changed_at }: Fields): boolean {
      const changedAt = Date.parse(String(members_changed_at));
      // Changes at the same time don't always arrive in their order.
      if (!(changedAt > latest - lateness) || seen.get(conversation_id) === members_changed_at) {
        return false;
      }
      seen.set(conversation_id, members_changed_at);
      latest = Math.max(latest, changedAt);
      return true;
    },
  };
}

export async function shareKeys(me: string): Promise<void> {
  // Only a registered phone can seal keys.
  await registerThisPhone();
  const phone = { p_device_id: await ensureOrvantaDeviceId() };
  // The server names only so many at once.
  let isDone = false;
  while (!isDone) isDone = !(await handOnSome(me, phone));
}

/** False when none of the keys could be handed on, or none is missing. */
async function handOnSome(me: string, phone: { p_device_id: string }): Promise<boolean> {
  let hasHandedOn = false;
  for (const one of await runProcedure(listWaitingPhones, phone)) {
    if (await handOn(chatRefOf(me, one.conversation_key), one)) hasHandedOn = true;
  }
  for (const one of await runProcedure(listWaitingGroupPhones, phone)) {
    const conversationId = one.conversation_id;
    const isHandedOn = one.is_seclusion
      ? await handOnSeclusionKey(conversationId, one.version, one.phones)
      : await handOn(chatRefOf(me, conversationId), one);
    if (isHandedOn) hasHandedOn = true;
  }
  return hasHandedOn;
}

/** One key that can't be handed on keeps no other back. */
async function handOn(
  chat: ChatRef,
  { conversation_id, version, phones }: WaitingPhones,
): Promise<boolean> {
  try {
    const ring = await openKeyRing(chat);
    await findKeys(chat, ring, [version]);
    const key = ring.keys.get(version);
    if (key) await publishKey(conversation_id, version, key, phones);
    return key !== undefined;
  } catch (error) {
    console.warn('[ChatCrypto] a key could not be handed on', error);
    return false;
  }
}
