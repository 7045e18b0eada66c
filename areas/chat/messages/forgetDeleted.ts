/*
 * Removes the files of messages that are already known to be deleted, then blanks their words in
 * the chat's stored answers. The caller stores the deleted messages themselves.
 */
import { openLocalMessages, upsertLocalMessages } from '@/areas/messages/localMessages';
import { localMessageServerIds } from '@/areas/messages/localRecord';
import { deletedQuote, type LocalMessage } from '@/areas/messages/records';
import type { ChatRef } from '../chat.types';
import { answeredId } from './quotes';
import { removeOwnFiles } from './storedFiles';

/** Deletes what else the phone has of deleted messages: their files, and their words in answers. */
export async function forgetDeleted(
  chat: Pick<ChatRef, 'me' | 'conversationId'>,
  deleted: readonly LocalMessage[],
): Promise<void> {
  if (!deleted.length) return;
  const { me, conversationId } = chat;
  await removeOwnFiles(chat, deleted);
  const ids = new Set(deleted.flatMap(localMessageServerIds));
  // An answer that already carries the deleted text is skipped, so a repeated call doesn't rewrite
  // it. One that names its message by id alone passes and gets a quote.
  const answers = (await openLocalMessages(me, conversationId)).filter(
    (message) => ids.has(answeredId(message)) && message.replyTo?.text !== deletedQuote,
  );
  await upsertLocalMessages(
    me,
    conversationId,
    answers.map((message) => {
      const quote = { ...message.replyTo, id: answeredId(message), text: deletedQuote };
      return { ...message, replyTo: quote };
    }),
  );
}
