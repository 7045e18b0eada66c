import { openLocalMessages, upsertLocalMessages } from '@/areas/messages/localMessages';
import { localMessageServerIds } from '@/areas/messages/localRecord';
import type { LocalMessage } from '@/areas/messages/records';
import { files } from '@/platform/storage/files';
import type { ChatRef } from '../chat.types';
import { answeredId, deletedQuote } from './quotes';

/** Deletes this phone's copy of a message's file. */
export function removeOwnFile({ localUri }: LocalMessage): void {
  if (localUri) files.remove(localUri);
}

/** Deletes what else the phone has of deleted messages: their files, and their words in answers. */
export async function forgetDeleted(
  { me, conversationId }: Pick<ChatRef, 'me' | 'conversationId'>,
  deleted: readonly LocalMessage[],
): Promise<void> {
  if (!deleted.length) return;
  deleted.forEach(removeOwnFile);
  const ids = new Set(deleted.flatMap(localMessageServerIds));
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
