import type { LocalMessage } from '@/areas/messages/records';
import {
  firstRichImage,
  plainTextFromOrvantaDocument,
  serializeOrvantaRichEnvelope,
} from '@/areas/richText';
import { type ChatCipherText, textCipherOf } from '@/base/crypto';
import type { ChatRef } from '../chat.types';
import type { KeyRing } from '../keys/keyRing';
import { attachmentTextOf, mediaPreviewOf } from '../media/attachment';

/** An encrypted message: only these are sent. A file without a caption may have no words. */
export type SealedMessage = LocalMessage & { encryptedText: ChatCipherText | null };

const previewLength = 240;

/** The preview for notifications and the list of conversations. */
function previewOf(message: LocalMessage): string {
  const { richDocument, plainText = '' } = message;
  const words = plainTextFromOrvantaDocument(richDocument).trim();
  const line =
    words ||
    plainText.trim() ||
    mediaPreviewOf(message) ||
    (firstRichImage(message) ? 'Image' : 'Rich message');
  return line.slice(0, previewLength);
}

/** Groups take no message without words, so a file without a caption gets some. */
function contentOf({ isGroup }: ChatRef, message: LocalMessage): string {
  const { richDocument, plainText = '' } = message;
  if (richDocument) return serializeOrvantaRichEnvelope({ document: richDocument, plainText });
  return plainText || (isGroup ? attachmentTextOf(message) : '');
}

/** Encrypts a message and its preview, with the current key or an earlier one. */
export function sealMessage(
  chat: ChatRef,
  message: LocalMessage,
  ring: KeyRing,
  version = ring.current,
): SealedMessage {
  const key = ring.keys.get(version);
  if (!key) throw new Error('Secure chat is still preparing. Please try again in a moment.');
  const cipher = textCipherOf(chat.isGroup, version);
  const content = contentOf(chat, message);
  return {
    ...message,
    encryptedText: content ? cipher.encrypt(content, key) : null,
    encryptedPreview: cipher.encrypt(previewOf(message), key),
    encryptionKeyVersion: version,
    metadata: { ...message.metadata, key_version: version },
  };
}
