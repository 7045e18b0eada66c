import {
  getActiveGroupCryptoKeyVersion,
  getLatestGroupCryptoKeyVersion,
  listGroupMembers,
} from '@/areas/groups/groupService';
import { localKeyOf } from '@/areas/messages/localMessages';
import { generateGroupKey } from '@/base/crypto';
import type { ChatRef } from '../chat.types';
import { listPhones, openOwnEnvelope, publishKey, registerThisPhone, rowIdOf } from './envelopes';
import { addKey, type KeyRing } from './keyRing';
import { storeCurrentVersion, storeKey } from './keyStorage';

const running = new Map<string, Promise<KeyRing>>();

/**
 * Gets the key for new messages from the server, or makes one where there is none. Rejects with a
 * sentence for people; the ring then keeps its current key.
 */
export function resolveKey(chat: ChatRef, ring: KeyRing): Promise<KeyRing> {
  const name = localKeyOf(chat.me, chat.conversationId);
  // Forgotten when it ends: it holds the whole chat.
  const run = running.get(name) ?? resolve(chat, ring).finally(() => running.delete(name));
  running.set(name, run);
  return run;
}

async function resolve(chat: ChatRef, ring: KeyRing): Promise<KeyRing> {
  const [conversationId] = await Promise.all([rowIdOf(chat), registerThisPhone()]);
  let version = await getActiveGroupCryptoKeyVersion(conversationId);
  let key = ring.keys.get(version) ?? (version > 0 ? await openOwnEnvelope(chat, version) : null);
  // Another phone may publish first without knowing this one. The second attempt then makes a key
  // for both.
  for (let attempt = 0; !key && attempt < 2; attempt++) {
    if (!(await publishNextKey(chat, conversationId, version))) {
      ring.current = 1;
      return ring;
    }
    version = await getActiveGroupCryptoKeyVersion(conversationId);
    key = await openOwnEnvelope(chat, version);
  }
  if (!key) {
    throw new Error(
      chat.isGroup
        ? 'Group key envelope is unavailable or malformed for this device'
        : 'Secure direct-chat key envelope is unavailable for this device',
    );
  }
  addKey(ring, version, key);
  ring.current = version;
  await storeKey(chat, version, key);
  await storeCurrentVersion(chat, version);
  return ring;
}

/**
 * Makes a random key and encrypts it for every phone of the conversation. False in a direct chat
 * where one of the two has no phone that could open it.
 */
async function publishNextKey(
  chat: ChatRef,
  conversationId: string,
  unopened: number,
): Promise<boolean> {
  const [people, phones, latest, active] = await Promise.all([
    chat.isGroup ? listActiveMembers(conversationId) : [chat.me, chat.contactUid],
    listPhones(conversationId),
    getLatestGroupCryptoKeyVersion(conversationId),
    getActiveGroupCryptoKeyVersion(conversationId),
  ]);
  if (active > unopened) return true;
  if (!people.length) throw new Error('No active group members are available for secure key setup');
  const waiting = people.filter((id) => !phones.some((phone) => phone.user_id === id)).length;
  if (waiting && !chat.isGroup) return false;
  // In a group nobody waits for members without a phone: a new one makes a new key necessary.
  if (waiting === people.length) {
    const keys = waiting === 1 ? 'key' : 'keys';
    throw new Error(`Secure group setup is waiting for ${waiting} member device ${keys}`);
  }
  // In a direct chat version 1 is derived from both people's ids, never published.
  const version = Math.max(latest, chat.isGroup ? 0 : 1) + 1;
  const recipients = phones.filter((phone) => people.includes(phone.user_id));
  try {
    await publishKey(conversationId, version, generateGroupKey(), recipients);
  } catch (error) {
    // Fine if another phone has published this version first, even if that key is already retired.
    if ((await getLatestGroupCryptoKeyVersion(conversationId)) < version) throw error;
  }
  return true;
}

async function listActiveMembers(conversationId: string): Promise<string[]> {
  const members = (await listGroupMembers(conversationId)) ?? [];
  return members
    .filter(({ member_status }) => (member_status ?? 'active') === 'active')
    .map(({ user_id }) => user_id?.trim())
    .filter(Boolean);
}
