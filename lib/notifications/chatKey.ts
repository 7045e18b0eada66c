/*
 * Finds the key for a notified chat, either by deriving it from the two people's ids or by opening
 * an envelope sealed for this device. The envelope is looked up by conversation row, key version
 * and device id.
 */
import {
  deriveConvKey,
  ensureDeviceCryptoIdentity,
  ensureOrvantaDeviceId,
  openGroupKey,
  usableEnvelope,
} from '../crypto';
import { getMyGroupCryptoEnvelope } from '../groups/groupService';
import { resolveMessageConversationId } from '../supabase/repositories/messagesRepository';
import type { NotifiedChat } from './notifiedChat.types';

export const rowIdOf = ({ me, reference, isGroup }: NotifiedChat): Promise<string> =>
  isGroup ? Promise.resolve(reference) : resolveMessageConversationId(reference, me);

/** Null where nobody has sealed the chat's key of this version for this phone. */
export async function openChatKey(chat: NotifiedChat): Promise<string | null> {
  const { me, peer, isGroup, keyVersion } = chat;
  // Direct chats need an envelope from version 2 on, while a group needs one even for version 1.
  if (!isGroup && keyVersion < 2) return deriveConvKey(peer, me);
  const [conversationId, deviceId, { privateKey }] = await Promise.all([
    rowIdOf(chat),
    ensureOrvantaDeviceId(),
    ensureDeviceCryptoIdentity(),
  ]);
  const row = await getMyGroupCryptoEnvelope(conversationId, keyVersion, deviceId);
  const envelope = usableEnvelope(row);
  return envelope && openGroupKey(envelope, privateKey);
}
