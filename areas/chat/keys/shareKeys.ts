import type { ChatRef } from '../chat.types';
import { listPhones, publishKey, registerThisPhone, rowIdOf } from './envelopes';
import { findKeys, type KeyRing } from './keyRing';

/** Ids of the phones that have got the keys, by conversation. */
const servedPhones = new Map<string, Set<string>>();

/**
 * Gives a direct chat's keys to phones that were added later, so that they can read earlier
 * messages. Publishing a key twice is harmless: the server adds only missing ones.
 */
export async function shareKeys(chat: ChatRef, ring: KeyRing): Promise<void> {
  if (chat.isGroup || ring.current < 2) return;
  const conversationId = await rowIdOf(chat);
  const served = servedPhones.get(conversationId) ?? new Set([await registerThisPhone()]);
  servedPhones.set(conversationId, served);
  const newPhones = (await listPhones(conversationId)).filter(({ id }) => !served.has(id));
  if (!newPhones.length) return;
  const versions = Array.from({ length: ring.current - 1 }, (_, index) => index + 2);
  await findKeys(chat, ring, versions);
  for (const version of versions) {
    const key = ring.keys.get(version);
    if (key) await publishKey(conversationId, version, key, newPhones);
  }
  for (const { id } of newPhones) served.add(id);
}
