import {
  getMyGroupCryptoEnvelope,
  listGroupMemberCryptoKeys,
  type MemberDeviceKey,
  publishGroupCryptoKey,
  registerDeviceCryptoKey,
} from '@/areas/groups/groupService';
import { resolveMessageConversationId } from '@/areas/messages/repositories/messagesRepository';
import {
  boxAlgorithm,
  type DeviceCryptoIdentity,
  ensureDeviceCryptoIdentity,
  ensureOrvantaDeviceId,
  isKey,
  openGroupKey,
  sealGroupKey,
  usableEnvelope,
} from '@/base/crypto';
import type { ChatRef } from '../chat.types';

/** The conversation's row id on the server. */
export const rowIdOf = ({ me, conversationId, isGroup }: ChatRef): Promise<string> =>
  isGroup ? Promise.resolve(conversationId) : resolveMessageConversationId(conversationId, me);

/**
 * Registers this phone's public key, so that others can encrypt conversation keys for it. Returns
 * the key's id.
 */
export async function registerThisPhone(): Promise<string> {
  const [identity, deviceId] = await Promise.all([
    ensureDeviceCryptoIdentity(),
    ensureOrvantaDeviceId(),
  ]);
  const { publicKey } = identity;
  return (await registerDeviceCryptoKey({ deviceId, platform: 'android', publicKey })).id;
}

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

const isUsable = ({ public_encryption_key, algorithm, status }: MemberDeviceKey): boolean =>
  isKey(public_encryption_key) &&
  (algorithm ?? boxAlgorithm) === boxAlgorithm &&
  (status ?? 'active') === 'active';

/** The phones in a conversation that have a usable public key. */
export async function listPhones(conversationId: string): Promise<MemberDeviceKey[]> {
  return ((await listGroupMemberCryptoKeys(conversationId)) ?? []).filter(isUsable);
}

export async function publishKey(
  conversationId: string,
  version: number,
  key: string,
  phones: readonly MemberDeviceKey[],
): Promise<void> {
  const own = await ensureDeviceCryptoIdentity();
  const envelopes = phones.map((phone) => envelopeRow(key, phone, own));
  await publishGroupCryptoKey(conversationId, version, envelopes);
}

function envelopeRow(key: string, phone: MemberDeviceKey, own: DeviceCryptoIdentity) {
  const recipientKey = phone.public_encryption_key.trim();
  const sealed = sealGroupKey(key, recipientKey, own.publicKey, own.privateKey);
  return {
    recipient_device_key_id: phone.id,
    encrypted_key: sealed.encryptedKey,
    nonce: sealed.nonce,
    sender_public_key: sealed.senderPublicKey,
  };
}
