/*
 * Turns a stored message's cipher texts and plain fields into the content a chat can show.
 * `decodeStoredMessageContent` decrypts the sealed file details and the words separately and
 * merges them. The key is looked up in the key ring by the message's encryption version, and where
 * there is none a placeholder text takes the content's place. `decodeWords` then tells rich
 * documents, which arrive as a JSON envelope, from plain text.
 */
import { isUnavailableLocalText } from '@/areas/messages/mergeCopies';
import type { ChatMessage, MessageInput } from '@/areas/messages/records';
import { encryptionVersionForMessage } from '@/areas/messages/toRow';
import { parseOrvantaRichEnvelope } from '@/areas/richText';
import { decryptText, textCipherOf } from '@/base/crypto';
import { fieldsOf, firstOf, firstText } from '@/base/fields';
import type { KeyRing } from '../keys/keyRing';
import { attachmentTextOf } from '../media/attachment';
import { type FileDetails, readFileDetails, sealedFileOf } from '../media/fileDetails';

const unable = '[Unable to decrypt message]';
/** The decrypted texts of the oldest group messages begin with this. */
const legacyGroupMark = 'OV1|';
const maxEnvelopeLength = 500_000;

export const cipherOf = (message: MessageInput): string =>
  firstText(message, 'encryptedText', 'encrypted_text');

/** Decrypts a group's message, also in the older format. Never fails. */
export function decodeChatCipher(cipherText: string, key: string, isGroup: boolean): string {
  if (!cipherText || !key) return '';
  if (!isGroup) return decryptText(cipherText, key);
  // The prefix marks the newer group format. The 1 is a fixed cipher version; the message's own
  // version has served only to choose the key.
  if (cipherText.startsWith('OV2.')) return open(cipherText, key, true, 1);
  const text = decryptText(cipherText, key);
  // The mark shows that the decryption gave real text: `OV1|hello` becomes `hello`, and a result
  // without the mark becomes the placeholder.
  return text.startsWith(legacyGroupMark) ? text.slice(legacyGroupMark.length) : unable;
}

function open(cipherText: string, key: string, isGroup: boolean, version: number): string {
  try {
    return textCipherOf(isGroup, version).decrypt(cipherText, key);
  } catch {
    return unable;
  }
}

/** The decrypted text, or a placeholder where it can't be decrypted. Never fails. */
export function decryptCipherForMessage(
  cipherText: string,
  version: number,
  isGroup: boolean,
  ring: KeyRing,
): string {
  if (!cipherText) return '';
  const key = ring.keys.get(version);
  if (key) {
    return isGroup
      ? decodeChatCipher(cipherText, key, true)
      : open(cipherText, key, false, version);
  }
  // Only a group's placeholder depends on the version. With 3 as the ring's current version, a
  // message of version 3 without a key reads "[Encrypted message]" and one of version 2 "[History
  // unavailable]".
  if (!isGroup) return unable;
  return version === ring.current ? '[Encrypted message]' : '[History unavailable]';
}

type DecodedMessageContent = Pick<
  ChatMessage,
  | 'text'
  | 'plainText'
  | 'richDocument'
  | 'contentType'
  | 'contentVersion'
  | 'schemaVersion'
  | 'featureVersion'
> &
  FileDetails;

/**
 * The length is tested first, so the search doesn't run through a text of more than 500 000
 * characters. A text that starts with a brace but doesn't mention `contentType` counts as plain.
 */
const looksLikeEnvelope = (text: string) =>
  text.length <= maxEnvelopeLength && /^\s*\{/.test(text) && text.includes('"contentType"');

/** The content of a message, decrypted where it is encrypted. */
export function decodeStoredMessageContent(
  cipherText: string,
  message: MessageInput,
  isGroup: boolean,
  ring: KeyRing,
): DecodedMessageContent {
  const sealedFile = sealedFileOf(message);
  const version = encryptionVersionForMessage(message);
  const file = sealedFile && decryptCipherForMessage(sealedFile, version, isGroup, ring);
  // Without a sealed file, `file` is empty and spreading it adds nothing. The words come last, so
  // their fields win where both parts have the same one.
  return { ...(file && readFileDetails(file)), ...decodeWords(cipherText, message, isGroup, ring) };
}

function decodeWords(
  cipherText: string,
  message: MessageInput,
  isGroup: boolean,
  ring: KeyRing,
): DecodedMessageContent {
  const metadata = fieldsOf(message.metadata);
  // Once there is a cipher text, the plain fields are not consulted, even if decrypting gives a
  // placeholder.
  const text = cipherText
    ? decryptCipherForMessage(cipherText, encryptionVersionForMessage(message), isGroup, ring)
    : String(firstOf(message, 'text', 'plain_text', 'plainText') ?? '');
  const contentType = String(
    firstOf(message, 'contentType', 'content_type') ?? metadata.content_type ?? '',
  );
  const contentVersion =
    firstOf(message, 'contentVersion', 'content_version') ?? metadata.content_version;

  // A text that `isUnavailableLocalText` recognises is not treated as rich, so it keeps its own
  // wording instead of becoming "Rich message unavailable".
  const isRich = contentType === 'rich_document' && !isUnavailableLocalText(text);
  // An envelope is also tried when the type isn't declared. If the parser returns null for such a
  // text, it goes on as plain text.
  const envelope = isRich || looksLikeEnvelope(text) ? parseOrvantaRichEnvelope(text) : null;
  if (envelope) {
    const { document, ...others } = envelope;
    return { ...others, text: envelope.plainText, richDocument: document };
  }
  if (isRich) {
    return {
      text: 'Rich message unavailable',
      plainText: 'Rich message unavailable',
      richDocument: null,
      contentType: 'unsupported_rich_document',
      contentVersion: Number(contentVersion ?? 0),
    };
  }
  // A text equal to the one `attachmentTextOf` gives is emptied, so it doesn't count as words of
  // the message.
  const words = text === attachmentTextOf(message) ? '' : text;
  // A stored plain text is used only for a message without a cipher text; otherwise `plainText` is
  // the decrypted words. A missing version counts as 1 here, but as 0 for an unreadable rich
  // message.
  return {
    text: words,
    plainText: String((!cipherText && firstOf(message, 'plain_text', 'plainText')) || words),
    richDocument: null,
    contentType: contentType || 'plain_text',
    contentVersion: Number(contentVersion ?? 1),
  };
}
