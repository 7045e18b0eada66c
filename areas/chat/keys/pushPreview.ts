import { isUnavailableLocalText } from '@/areas/messages/mergeCopies';
import { chatRefOf } from '../chatRef';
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
  const chat = chatRefOf(me, conversationId);
  const ring = await openKeyRing(chat);
  await findKeys(chat, ring, [keyVersion]);
  const text = decryptCipherForMessage(encryptedPreview, keyVersion, chat.isGroup, ring);
  return isUnavailableLocalText(text) ? '' : text;
}
