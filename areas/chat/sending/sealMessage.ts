import type { LocalMessage } from '@/areas/messages/records';
import {
  firstRichImage,
  plainTextFromOrvantaDocument,
  serializeOrvantaRichEnvelope,
} from '@/areas/richText';
import { type ChatCipherText, textCipherOf } from '@/base/crypto';
import type { ChatRef } from '../chat.types';
import type { KeyRing } from '../keys/keyRing';

/** An encrypted message: only these are sent. */
export type SealedMessage = LocalMessage & { encryptedText: ChatCipherText };

const previewLength = 240;

/** The preview for notifications and the list of conversations. */
function previewOf(message: LocalMessage): string {
  const { richDocument, plainText = '' } = message;
  const words = plainTextFromOrvantaDocument(richDocument).trim();
  const line = words || plainText.trim() || (firstRichImage(message) ? 'Image' : 'Rich message');
  return line.slice(0, previewLength);
}

const contentOf = ({ type, richDocument, plainText }: LocalMessage): string =>
  type === 'rich_text'
    ? serializeOrvantaRichEnvelope({ document: richDocument, plainText })
    : (plainText ?? '');

/** Encrypts a message and its preview, with the current key or an earlier one. */
export function sealMessage(
  { isGroup }: ChatRef,
  message: LocalMessage,
  ring: KeyRing,
  version = ring.current,
): SealedMessage {
  const key = ring.keys.get(version);
  if (!key) throw new Error('Secure chat is still preparing. Please try again in a moment.');
  const cipher = textCipherOf(isGroup, version);
  return {
    ...message,
    encryptedText: cipher.encrypt(contentOf(message), key),
    encryptedPreview: cipher.encrypt(previewOf(message), key),
    encryptionKeyVersion: version,
    metadata: { ...message.metadata, key_version: version },
  };
}
