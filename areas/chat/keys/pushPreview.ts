import { directPairOf } from '@/areas/messages/directConversationKey';
import { isUnavailableLocalText } from '@/areas/messages/mergeCopies';
import type { ChatRef } from '../chat.types';
import { decryptCipherForMessage } from '../messages/decode';
import { findKeys, openKeyRing } from './keyRing';

interface EncryptedPreview {
  /** A group's id, or both people's ids joined. */
  conversationId: string;
  encryptedPreview: string;
  keyVersion: number;
}

/** Decrypts the preview of a push; "" without the conversation's key. */
export async function decryptPushPreview(
  me: string,
  { conversationId, encryptedPreview, keyVersion }: EncryptedPreview,
): Promise<string> {
  if (!encryptedPreview) return '';
  const pair = directPairOf(conversationId);
  const contactUid = pair?.find((id) => id !== me) ?? '';
  const chat: ChatRef = { me, conversationId, isGroup: !pair, contactUid };
  const ring = await openKeyRing(chat);
  await findKeys(chat, ring, [keyVersion]);
  const text = decryptCipherForMessage(encryptedPreview, keyVersion, chat.isGroup, ring);
  return isUnavailableLocalText(text) ? '' : text;
}
