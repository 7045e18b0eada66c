/*
 * Gives loaded messages that couldn't be read another try: it looks for their keys, decodes them
 * again and passes on those that now have a text, so that they show.
 */
import { isUnavailableLocalText } from '@/areas/messages/mergeCopies';
import { encryptionVersionForMessage } from '@/areas/messages/toRow';
import type { ChatSession } from '../chat.types';
import { findKeys, openKeyRing } from '../keys/keyRing';
import { cipherOf, decodeStoredMessageContent } from './decode';
import { findLateQuotes, showDecrypted } from './quotes';

/**
 * Decrypts loaded messages whose key was missing, as far as there is one now. True when none is
 * left.
 */
export async function retryDecryption(
  chat: ChatSession,
  isCurrent: () => boolean,
): Promise<boolean> {
  const unread = chat.shown
    .loaded()
    .filter((message) => isUnavailableLocalText(message.text ?? '') && cipherOf(message));
  if (!unread.length) return true;
  const ring = await openKeyRing(chat);
  // Decoding below takes its keys from the ring without waiting, so they must be in there first.
  await findKeys(chat, ring, unread.map(encryptionVersionForMessage));
  // The chat may have changed during the waits. True only ends the attempt here; nothing was
  // decoded.
  if (!isCurrent()) return true;
  const decoded = unread
    .map((message) => ({
      ...message,
      ...decodeStoredMessageContent(cipherOf(message), message, chat.isGroup, ring),
    }))
    .filter(({ text }) => !isUnavailableLocalText(text ?? ''));
  await showDecrypted(chat, decoded);
  if (decoded.length) await findLateQuotes(chat, chat.shown.loaded());
  return decoded.length === unread.length;
}
