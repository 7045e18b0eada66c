import type { LocalMessage } from '@/areas/messages/records';
import {
  firstRichImage,
  plainTextFromOrvantaDocument,
  serializeOrvantaRichEnvelope,
} from '@/areas/richText';
import { type ChatCipherText, textCipherOf } from '@/base/crypto';
import type { ChatRef } from '../chat.types';
import type { MessageKey } from '../keys/sendingKey';
import { attachmentTextOf, mediaWordsOf } from '../media/attachment';
import { writeFileDetails } from '../media/fileDetails';

/** What the server learns of a message beside its encrypted parts. */
const openNames = [
  ...['id', 'ts', 'type', 'metadata', 'mentionTokens'],
  ...['contentType', 'contentVersion', 'schemaVersion', 'featureVersion'],
  ...['mediaUrl', 'imageUrl', 'videoUrl', 'audioUrl', 'fileUrl'],
  ...['storagePath', 'mediaSize', 'duration', 'noteKind'],
] as const satisfies (keyof LocalMessage)[];

/** An encrypted message: only these are sent. It has no field for anything that could be read. */
export interface SealedMessage extends Pick<LocalMessage, (typeof openNames)[number]> {
  encryptedText: ChatCipherText;
  encryptedPreview: ChatCipherText;
  encryptionKeyVersion: number;
  /** The name and type of the message's file, and what opens it; null without a file. */
  sealedFile: ChatCipherText | null;
  answeredId: string | null;
  answeredType?: string;
}

const previewLength = 240;

/** The preview for notifications and the list of conversations. */
function previewOf(message: LocalMessage): string {
  const { richDocument, plainText = '' } = message;
  const words = plainTextFromOrvantaDocument(richDocument).trim();
  const line =
    words ||
    plainText.trim() ||
    mediaWordsOf(message)?.notice ||
    (firstRichImage(message) ? 'Image' : 'Rich message');
  return line.slice(0, previewLength);
}

/** No message goes without words, so a file without a caption gets some. */
function contentOf(message: LocalMessage): string {
  const { richDocument, plainText = '' } = message;
  if (richDocument) return serializeOrvantaRichEnvelope({ document: richDocument, plainText });
  return plainText || attachmentTextOf(message);
}

/** Encrypts all of a message that people can read. */
export function sealMessage(
  chat: ChatRef,
  message: LocalMessage,
  { version, key }: MessageKey,
): SealedMessage {
  const cipher = textCipherOf(chat.isGroup, version);
  const seal = (text: string) => cipher.encrypt(text, key);
  const open = Object.fromEntries(openNames.map((name) => [name, message[name]]));
  const file = writeFileDetails(message);
  return {
    ...(open as Pick<LocalMessage, (typeof openNames)[number]>),
    encryptedText: seal(contentOf(message)),
    encryptedPreview: seal(previewOf(message)),
    encryptionKeyVersion: version,
    sealedFile: file ? seal(file) : null,
    answeredId: message.replyTo?.id ?? null,
    answeredType: message.replyTo?.type,
  };
}

/** The message as the phone keeps it, with its encrypted form: the push has yet to go out. */
export const withCipher = (
  message: LocalMessage,
  { encryptedText, encryptedPreview, encryptionKeyVersion }: SealedMessage,
): LocalMessage => ({
  ...message,
  encryptedText,
  encryptedPreview,
  encryptionKeyVersion,
  metadata: { ...message.metadata, key_version: encryptionKeyVersion },
});
