import { handOnSeclusionKey } from '@/areas/groups/seclusion/seclusionKey';
import { directPairOf } from '@/areas/messages/directConversationKey';
import { followMemberships } from '@/areas/messages/memberships';
import { repeatable } from '@/base/async';
import { ensureOrvantaDeviceId } from '@/base/crypto';
import {
  listWaitingGroupPhones,
  listWaitingPhones,
  type WaitingPhones,
} from '@/contract/conversationKeys';
import { runProcedure } from '@/server/runProcedure';
import type { ChatRef } from '../chat.types';
import { publishKey, registerThisPhone } from './envelopes';
import { findKeys, openKeyRing } from './keyRing';

/**
 * Gives the keys of conversations to phones that were added later, so that they can read earlier
 * messages: now, and whenever there is a new one. Returns the function that ends it.
 */
export function startKeySharing(me: string): () => void {
  let isActive = true;
  let latest = '';
  const share = repeatable(async () => {
    if (!isActive) return;
    await shareKeys(me).catch((error) => {
      console.warn('[ChatCrypto] keys could not be handed on', error);
    });
  });
  const stopFollowing = followMemberships(me, {
    onChange(row) {
      const changedAt = String(row?.members_changed_at ?? '');
      if (changedAt <= latest) return;
      latest = changedAt;
      void share();
    },
    onGap: share,
  });
  return () => {
    isActive = false;
    stopFollowing();
  };
}

export async function shareKeys(me: string): Promise<void> {
  // Only a registered phone can seal keys.
  await registerThisPhone();
  const phone = { p_device_id: await ensureOrvantaDeviceId() };
  for (const one of await runProcedure(listWaitingPhones, phone)) {
    const conversationId = one.conversation_key;
    const contactUid = directPairOf(conversationId)?.find((id) => id !== me) ?? '';
    await handOn({ me, isGroup: false, conversationId, contactUid }, one);
  }
  for (const one of await runProcedure(listWaitingGroupPhones, phone)) {
    const conversationId = one.conversation_id;
    if (one.is_seclusion) await handOnSeclusionKey(conversationId, one.version, one.phones);
    else await handOn({ me, isGroup: true, conversationId, contactUid: '' }, one);
  }
}

/** One key that can't be handed on keeps no other back. */
async function handOn(
  chat: ChatRef,
  { conversation_id, version, phones }: WaitingPhones,
): Promise<void> {
  try {
    const ring = await openKeyRing(chat);
    await findKeys(chat, ring, [version]);
    const key = ring.keys.get(version);
    if (key) await publishKey(conversation_id, version, key, phones);
  } catch (error) {
    console.warn('[ChatCrypto] a key could not be handed on', error);
  }
}
