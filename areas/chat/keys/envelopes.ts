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

/** The id under which the server knows the conversation. */
export const rowIdOf = ({ me, conversationId, isGroup }: ChatRef): Promise<string> =>
  isGroup ? Promise.resolve(conversationId) : resolveMessageConversationId(conversationId, me);

/** Makes this phone known to those who seal keys, and returns its id among the device keys. */
export async function registerThisPhone(): Promise<string> {
  const [identity, deviceId] = await Promise.all([
    ensureDeviceCryptoIdentity(),
    ensureOrvantaDeviceId(),
  ]);
  const { publicKey } = identity;
  return (await registerDeviceCryptoKey({ deviceId, platform: 'android', publicKey })).id;
}

/** The key that was sealed for this phone, or null where there is none that it can open. */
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

/** The phones of a conversation for which a key can be sealed. */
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
