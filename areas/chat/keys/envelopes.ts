import { isUsablePhone, sealFor } from '@/areas/groups/envelopes';
import {
  getMyGroupCryptoEnvelope,
  listGroupMemberCryptoKeys,
  type MemberDeviceKey,
  publishGroupCryptoKey,
} from '@/areas/groups/groupService';
import { resolveMessageConversationId } from '@/areas/messages/repositories/messagesRepository';
import {
  ensureDeviceCryptoIdentity,
  ensureOrvantaDeviceId,
  openGroupKey,
  usableEnvelope,
} from '@/base/crypto';
import type { ChatRef } from '../chat.types';

export { registerThisPhone } from '@/areas/groups/envelopes';

/** The conversation's row id on the server. */
export const rowIdOf = ({ me, conversationId, isGroup }: ChatRef): Promise<string> =>
  isGroup ? Promise.resolve(conversationId) : resolveMessageConversationId(conversationId, me);

/** The key that was encrypted for this phone, or null where there is none that it can open. */
export async function openOwnEnvelope(chat: ChatRef, version: number): Promise<string | null> {
  const [conversationId, deviceId, { privateKey }] = await Promise.all([
    rowIdOf(chat),
    ensureOrvantaDeviceId(),
    ensureDeviceCryptoIdentity(),
  ]);
  const row = await getMyGroupCryptoEnvelope(conversationId, version, deviceId);
  const envelope = usableEnvelope(row);
  if (!envelope) return null;
  try {
    return openGroupKey(envelope, privateKey);
  } catch (error) {
    console.warn('[ChatView] a conversation key does not open on this phone', error);
    return null;
  }
}

/** The phones in a conversation that have a usable public key. */
export async function listPhones(conversationId: string): Promise<MemberDeviceKey[]> {
  return ((await listGroupMemberCryptoKeys(conversationId)) ?? []).filter(isUsablePhone);
}

/** In a direct chat: before that there can be no key but the one that both know. */
export async function hasOtherPhone(chat: ChatRef): Promise<boolean> {
  const phones = await listPhones(await rowIdOf(chat));
  return phones.some(({ user_id }) => user_id === chat.contactUid);
}

export async function publishKey(
  conversationId: string,
  version: number,
  key: string,
  phones: readonly MemberDeviceKey[],
): Promise<void> {
  await publishGroupCryptoKey(conversationId, version, await sealFor(phones, key));
}
