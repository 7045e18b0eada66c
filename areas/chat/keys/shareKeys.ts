import { directPairOf } from '@/areas/messages/directConversationKey';
import { followMemberships } from '@/areas/messages/memberships';
import { repeatable } from '@/base/async';
import { ensureOrvantaDeviceId } from '@/base/crypto';
import { listWaitingPhones, type WaitingPhones } from '@/contract/conversationKeys';
import { runProcedure } from '@/server/runProcedure';
import type { ChatRef } from '../chat.types';
import { publishKey, registerThisPhone } from './envelopes';
import { findKeys, openKeyRing } from './keyRing';

/**
 * Gives the keys of direct chats to phones that were added later, so that they can read earlier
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
  const waiting = await runProcedure(listWaitingPhones, {
    p_device_id: await ensureOrvantaDeviceId(),
  });
  for (const one of waiting) await handOn(me, one);
}

async function handOn(me: string, waiting: WaitingPhones): Promise<void> {
  const { conversation_id, conversation_key: conversationId, version, phones } = waiting;
  const contactUid = directPairOf(conversationId)?.find((id) => id !== me) ?? '';
  const chat: ChatRef = { me, isGroup: false, conversationId, contactUid };
  const ring = await openKeyRing(chat);
  await findKeys(chat, ring, [version]);
  const key = ring.keys.get(version);
  if (key) await publishKey(conversation_id, version, key, phones);
}
