import { directPairOf } from '@/areas/messages/directConversationKey';
import { isUnavailableLocalText } from '@/areas/messages/mergeCopies';
import type { ChatPlace } from '../chat.types';
import { decryptCipherForMessage } from '../messages/decode';
import { findKeys, openKeyRing } from './keyRing';

interface EncryptedPreview {
  /** The reference of the conversation: a group's id, or both people's ids. */
  conversationId: string;
  encryptedPreview: string;
  keyVersion: number;
}

/** The words of a push's preview, opened with the conversation's key; "" without that key. */
export async function decryptPushPreview(
  me: string,
  { conversationId, encryptedPreview, keyVersion }: EncryptedPreview,
): Promise<string> {
  if (!encryptedPreview) return '';
  const pair = directPairOf(conversationId);
  const contactUid = pair?.find((id) => id !== me) ?? '';
  const place: ChatPlace = { me, conversationId, isGroup: !pair, contactUid };
  const ring = await openKeyRing(place);
  await findKeys(place, ring, [keyVersion]);
  const text = decryptCipherForMessage(encryptedPreview, keyVersion, place.isGroup, ring);
  return isUnavailableLocalText(text) ? '' : text;
}
