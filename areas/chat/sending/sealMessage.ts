import {
  firstRichImage,
  plainTextFromOrvantaDocument,
  serializeOrvantaRichEnvelope,
} from '@/areas/richText';
import { type ChatCipherText, textCipherOf } from '@/base/crypto';
import type { ChatRef } from '../chat.types';
import type { KeyRing } from '../keys/keyRing';
import type { LocalChatMessage } from '../messages/shownMessages';

/** An encrypted message: only these are sent. */
export type SealedMessage = LocalChatMessage & { encryptedText: ChatCipherText };

export const isSealed = (message: LocalChatMessage): message is SealedMessage =>
  Boolean(message.encryptedText);

const previewLength = 240;

/** The preview for notifications and the list of conversations. */
function previewOf(message: LocalChatMessage): string {
  const { richDocument, plainText = '' } = message;
  const words = plainTextFromOrvantaDocument(richDocument).trim();
  const line = words || plainText.trim() || (firstRichImage(message) ? 'Image' : 'Rich message');
  return line.slice(0, previewLength);
}

const envelopeOf = ({ richDocument, plainText }: LocalChatMessage): string =>
  serializeOrvantaRichEnvelope({ document: richDocument, plainText });

/** Encrypts a message and its preview with the current key. */
export function sealMessage(
  chat: ChatRef,
  message: LocalChatMessage,
  ring: KeyRing,
  envelope = envelopeOf(message),
): SealedMessage {
  const key = ring.keys.get(ring.current);
  if (!key) throw new Error('Secure chat is still preparing. Please try again in a moment.');
  const cipher = textCipherOf(chat.isGroup, ring.current);
  return {
    ...message,
    encryptedText: cipher.encrypt(envelope, key),
    encryptedPreview: cipher.encrypt(previewOf(message), key),
    encryptionKeyVersion: ring.current,
    metadata: { ...message.metadata, key_version: ring.current },
  };
}
