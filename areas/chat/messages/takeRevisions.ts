/*
 * Brings the phone's stored messages in line with what has happened to them since: deletions,
 * emptied chats and edits. The first two share one path, which finds the stored messages by their
 * server ids, overwrites their content and then hands over the old copies for cleaning up. Edited
 * messages are fetched again, decrypted with the chat's keys and stored over the old ones.
 * Conversations are handled one after another, and an error ends the run: what was stored before
 * it stays, the rest isn't reached.
 */
import { loadStoredMessages, upsertLocalMessages } from '@/areas/messages/localMessages';
import { localMessageServerIds } from '@/areas/messages/localRecord';
import { isUnavailableLocalText } from '@/areas/messages/mergeCopies';
import type { LocalMessage, MessageInput } from '@/areas/messages/records';
import {
  deletedContent,
  expiredContent,
  findMessages,
} from '@/areas/messages/repositories/messagesRepository';
import { encryptionVersionForMessage } from '@/areas/messages/toRow';
import { loadLocalContacts } from '@/areas/people/contacts/localContacts';
import type { EmptiedMessages } from '@/contract/conversations';
import { notifications } from '@/platform/notifications/notifications';
import { pushText } from '@/server/pushFields';
import type { ChatRef } from '../chat.types';
import { chatRefOf } from '../chatRef';
import { findKeys, openKeyRing } from '../keys/keyRing';
import { cipherOf, decodeStoredMessageContent } from './decode';
import { forgetDeleted } from './forgetDeleted';
import { cleanMessage, withOwnQuote } from './messageRows';
import { removeStoredFiles } from './storedFiles';
import { newSystemMessage } from './systemEvents';

/** Deletes these messages from the phone, by conversation. */
export async function takeDeletions(me: string, deleted: Record<string, string[]>): Promise<void> {
  // Comes first, so that the words leave the notifications even if storing fails later. A failed
  // dismissal is only logged and doesn't hold up the deletion.
  await dismissNoticesOf(new Set(Object.values(deleted).flat()));
  for (const [conversationId, ids] of Object.entries(deleted)) {
    await empty({ me, conversationId }, ids, 'deleted');
  }
}

/** Empties old messages here too, and says in the chat who wanted it. */
export async function takeEmptied(me: string, emptied: readonly EmptiedMessages[]): Promise<void> {
  for (const { conversation: conversationId, by, at, ids } of emptied) {
    await empty({ me, conversationId }, ids, 'expired');
    // Who emptied the chat needs no line about it.
    if (by === me) continue;
    const contacts = await loadLocalContacts(me);
    const name = contacts.find(({ ovUserId }) => ovUserId === by)?.name || 'Your contact';
    const text = `${name} emptied all messages that were older than 24 hours, for both of you`;
    // The id is made from the time of the emptying, so taking the same entry twice doesn't give
    // the line a second id.
    await upsertLocalMessages(me, conversationId, [
      newSystemMessage(conversationId, `emptied:${at}`, text, at),
    ]);
  }
}

/** The fields of an emptied message, as on the server. */
const emptyFields = {
  deleted: { ...deletedContent, richDocument: null },
  expired: expiredContent,
};

async function empty(
  chat: Pick<ChatRef, 'me' | 'conversationId'>,
  ids: readonly string[],
  mark: 'deleted' | 'expired',
): Promise<void> {
  const known = new Set(ids);
  const stored = await loadStoredMessages(chat.me, chat.conversationId);
  // Skips what already has this mark, so a repeated call does nothing. The other mark doesn't
  // count: an expired message can still be deleted.
  const gone = stored.filter(
    (message) => !message[mark] && localMessageServerIds(message).some((id) => known.has(id)),
  );
  if (!gone.length) return;
  // Whoever emptied the chat could delete only their own files. Afterwards nobody knows of these.
  if (mark === 'expired' && !(await removeStoredFiles(chat, gone))) {
    // Thrown before anything is marked, so the messages still count as not emptied and another
    // call tries their files again.
    throw new Error('Network request failed');
  }
  await upsertLocalMessages(
    chat.me,
    chat.conversationId,
    gone.map((message) => ({ ...message, ...emptyFields[mark] })),
  );
  // These are the copies from before the emptying, which still name their files and pictures.
  await forgetDeleted(chat, gone);
}

/** Notifications show the words, too. */
async function dismissNoticesOf(deleted: ReadonlySet<string>): Promise<void> {
  if (!deleted.size) return;
  await notifications
    .dismissWhere((push) => deleted.has(pushText(push, 'deliveredMessage')))
    .catch((error) => console.warn('[ChatView] notifications could not be dismissed', error));
}

/**
 * Fetches the new words of edited messages, as far as the phone has the old ones. `edited` has the time
 * of each edit, by conversation and message. False while some can't be read.
 */
export async function takeEdits(
  me: string,
  edited: Record<string, Record<string, number>>,
): Promise<boolean> {
  let isAllRead = true;
  for (const [conversationId, times] of Object.entries(edited)) {
    const stored = await loadStoredMessages(me, conversationId);
    // An edit at 500 makes a copy from 300 outdated, but not one from 500. A message without an
    // entry counts as 0 and is left alone.
    const outdated = stored.filter(
      ({ supabaseId = '', editedAt = 0, deleted, expired }) =>
        !deleted && !expired && (times[supabaseId] ?? 0) > editedAt,
    );
    if (!outdated.length) continue;
    const corrected = await readAnew(me, conversationId, outdated);
    // What can't be read isn't stored. The old words stay, and so does the old edit time, by which
    // the next call finds the message again.
    const readable = corrected.filter(({ text = '' }) => !isUnavailableLocalText(text));
    // Once false, it stays false for the conversations that follow. Only rows that the server
    // returned are counted.
    isAllRead &&= readable.length === corrected.length;
    await upsertLocalMessages(me, conversationId, readable);
  }
  return isAllRead;
}

async function readAnew(
  me: string,
  conversationId: string,
  copies: readonly LocalMessage[],
): Promise<MessageInput[]> {
  const chat = chatRefOf(me, conversationId);
  const rows = await findMessages(copies.map(({ supabaseId = '' }) => supabaseId));
  const ring = await openKeyRing(chat);
  // Must be finished before the rows are decoded, as decoding doesn't wait for keys.
  await findKeys(chat, ring, rows.map(encryptionVersionForMessage));
  return rows.map((row) => {
    const copy = copies.find(({ supabaseId }) => supabaseId === row.id);
    const cleaned = withOwnQuote(cleanMessage(me, row), copy);
    const content = decodeStoredMessageContent(cipherOf(cleaned), cleaned, chat.isGroup, ring);
    // The decoded content wins over the row's own fields, and the sender's name is taken from the
    // phone's copy.
    return { ...cleaned, ...content, senderName: copy?.senderName };
  });
}
