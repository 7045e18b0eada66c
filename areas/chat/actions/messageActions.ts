import type { ChatMessage, LocalMessage } from '@/areas/messages/records';
import { deletedContent } from '@/areas/messages/repositories/messagesRepository';
import { compactMessagePreview, richMessagePlainFallback } from '@/areas/richText';
import type { Fields } from '@/base/fields';
import { copyText } from '@/platform/touch/clipboard';
import { hasOnlineAccess } from '@/server/access';
import { serverNow } from '@/server/clock';
import { reasonOf } from '@/server/requestErrors';
import type { ChatSession } from '../chat.types';
import { documentOfText } from '../composer/composer';
import { keyForSending } from '../keys/sendingKey';
import { forgetDeleted } from '../messages/forgetDeleted';
import { showAndSave } from '../messages/showAndSave';
import { removeOwnFiles } from '../messages/storedFiles';
import { contentToSend } from '../sending/contentToSend';
import { sealMessage } from '../sending/sealMessage';
import { cancelUpload } from '../sending/uploads';
import { sendChange } from './changes';

export const chatReactions = ['👍', '❤️', '😂', '🔥', '😮', '😢'] as const;

/** The message as text, with its lines. */
export const wordsOf = (message: ChatMessage): string =>
  richMessagePlainFallback(message) || compactMessagePreview(message);

/** The message as it is now: others may have changed it while its menu was open. */
const latestOf = ({ shown }: ChatSession, message: ChatMessage): ChatMessage =>
  shown.find(message.id) ?? message;

/** Shows the changed fields at once, then tells the server `patch`; null takes the message back. */
async function change(
  chat: ChatSession,
  message: ChatMessage,
  changed: Fields,
  patch: Fields | null,
): Promise<void> {
  const stored = latestOf(chat, message) as LocalMessage;
  // An explicit null replaces what the change has brought, should it be refused.
  const before = Object.fromEntries(
    Object.keys(changed).map((name) => [name, (stored as Fields)[name] ?? null]),
  );
  await showAndSave(chat, [{ ...stored, ...changed }]);
  await sendChange(chat, stored, { patch, before });
}

/** Replaces the own reaction; the server keeps those of others. */
export function handleReaction(
  chat: ChatSession,
  message: ChatMessage,
  emoji: string,
): Promise<void> {
  const reactions = { ...latestOf(chat, message).reactions, [chat.me]: emoji };
  return change(chat, message, { reactions }, { reactions });
}

export async function handleStarMessage(chat: ChatSession, message: ChatMessage): Promise<void> {
  const stars = latestOf(chat, message).starredBy ?? [];
  if (stars.includes(chat.me)) return;
  const starredBy = [...stars, chat.me];
  await change(chat, message, { starredBy }, { starredBy });
}

export const editableTextOf = ({ text, plainText }: ChatMessage): string => text || plainText || '';

/** Rejects while there is no key, and when the server refuses. */
export async function saveEdit(
  chat: ChatSession,
  message: ChatMessage,
  words: string,
): Promise<void> {
  const text = words.trim();
  if (!text) return;
  // Who has left a group since still holds the key that the message was sent with.
  const key = await keyForSending(chat, { isNewest: chat.isGroup && hasOnlineAccess() });
  const { document } = contentToSend({ document: documentOfText(text), plainText: text });
  const richDocument = message.richDocument ? document : null;
  const edited = { ...(message as LocalMessage), text, plainText: text, richDocument };
  const { encryptedText, encryptionKeyVersion, sealedFile } = sealMessage(chat, edited, key);
  // Phones keep the words that were edited last, so a clock that is behind mustn't count.
  const editedAt = Math.max(serverNow(), (latestOf(chat, message).editedAt ?? 0) + 1);
  const marks = {
    encryptedText,
    edited: true,
    editedAt,
    ...(sealedFile && { sealed_file: sealedFile }),
  };
  await change(
    chat,
    message,
    { text, plainText: text, richDocument, encryptionKeyVersion, ...marks },
    { ...marks, edited_at: editedAt, key_version: encryptionKeyVersion },
  );
}

/** Takes an own message back. Rejects when the server refuses: the message is there again. */
export async function handleDelete(chat: ChatSession, message: ChatMessage): Promise<void> {
  if (message.sender !== chat.me) return;
  cancelUpload(message.id);
  const before = latestOf(chat, message) as LocalMessage;
  try {
    await change(chat, message, { ...deletedContent, richDocument: null }, null);
  } catch (error) {
    throw new Error(reasonOf(error) || 'This message could not be unsent.');
  }
  await forgetDeleted(chat, [before]);
}

/** Nothing that comes from the server brings the message back on this phone. */
export async function handleDeleteForMe(chat: ChatSession, message: ChatMessage): Promise<void> {
  await showAndSave(chat, [
    {
      ...(message as LocalMessage),
      ...deletedContent,
      richDocument: null,
      deletedFor: [...(message.deletedFor ?? []), chat.me],
    },
  ]);
  await removeOwnFiles(chat, [message as LocalMessage]);
}

export function handleCopyMessage(message: ChatMessage): void {
  const text = wordsOf(message);
  if (text.trim()) void copyText(text);
}
