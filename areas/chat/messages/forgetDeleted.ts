import { localMessageServerIds } from '@/areas/messages/localRecord';
import type { LocalMessage } from '@/areas/messages/records';
import { files } from '@/platform/storage/files';
import type { ChatSession } from '../chat.types';
import { loadAllStored } from './loadAllStored';
import { answeredId, deletedQuote } from './quotes';
import { showAndSave } from './showAndSave';

/** Deletes this phone's copy of a message's file. */
export function removeOwnFile({ localUri }: LocalMessage): void {
  if (localUri) files.remove(localUri);
}

/** Deletes what else the phone has of deleted messages: their files, and their words in answers. */
export async function forgetDeleted(
  chat: ChatSession,
  deleted: readonly LocalMessage[],
): Promise<void> {
  if (!deleted.length) return;
  deleted.forEach(removeOwnFile);
  const ids = new Set(deleted.flatMap(localMessageServerIds));
  await loadAllStored(chat);
  const answers = chat.shown
    .since(-Infinity)
    .filter((message) => ids.has(answeredId(message)) && message.replyTo?.text !== deletedQuote);
  await showAndSave(
    chat,
    answers.map((message) => {
      const quote = { ...message.replyTo, id: answeredId(message), text: deletedQuote };
      return { ...message, replyTo: quote };
    }),
  );
}
