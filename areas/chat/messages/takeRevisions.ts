import { loadStoredMessages, upsertLocalMessages } from '@/areas/messages/localMessages';
import { localMessageServerIds } from '@/areas/messages/localRecord';
import { isUnavailableLocalText } from '@/areas/messages/mergeCopies';
import type { LocalMessage, MessageInput } from '@/areas/messages/records';
import { deletedContent, findMessages } from '@/areas/messages/repositories/messagesRepository';
import { encryptionVersionForMessage } from '@/areas/messages/toRow';
import { notifications } from '@/platform/notifications/notifications';
import { pushText } from '@/server/pushFields';
import { chatRefOf } from '../chatRef';
import { findKeys, openKeyRing } from '../keys/keyRing';
import { cipherOf, decodeStoredMessageContent } from './decode';
import { forgetDeleted } from './forgetDeleted';
import { cleanMessage, withOwnQuote } from './messageRows';

/** Deletes these messages from the phone, by conversation. */
export async function takeDeletions(me: string, deleted: Record<string, string[]>): Promise<void> {
  await dismissNoticesOf(new Set(Object.values(deleted).flat()));
  for (const [conversationId, ids] of Object.entries(deleted)) {
    const known = new Set(ids);
    const stored = await loadStoredMessages(me, conversationId);
    const gone = stored.filter(
      (message) => !message.deleted && localMessageServerIds(message).some((id) => known.has(id)),
    );
    if (!gone.length) continue;
    await upsertLocalMessages(
      me,
      conversationId,
      gone.map((message) => ({ ...message, ...deletedContent, richDocument: null })),
    );
    await forgetDeleted({ me, conversationId }, gone);
  }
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
    const outdated = stored.filter(
      ({ supabaseId = '', editedAt = 0, deleted, expired }) =>
        !deleted && !expired && (times[supabaseId] ?? 0) > editedAt,
    );
    if (!outdated.length) continue;
    const corrected = await readAnew(me, conversationId, outdated);
    const readable = corrected.filter(({ text = '' }) => !isUnavailableLocalText(text));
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
  await findKeys(chat, ring, rows.map(encryptionVersionForMessage));
  return rows.map((row) => {
    const copy = copies.find(({ supabaseId }) => supabaseId === row.id);
    const cleaned = withOwnQuote(cleanMessage(me, row), copy);
    const content = decodeStoredMessageContent(cipherOf(cleaned), cleaned, chat.isGroup, ring);
    return { ...cleaned, ...content, senderName: copy?.senderName };
  });
}
