import {
  expiredContent,
  markExpiredMessages,
} from '@/areas/messages/repositories/messagesRepository';
import { isWaiting } from '@/areas/messages/status';
import { serverNow } from '@/server/clock';
import type { ChatSession } from '../chat.types';
import { forgetDeleted } from '../messages/forgetDeleted';
import { loadAllStored } from '../messages/loadAllStored';
import { showAndSave } from '../messages/showAndSave';
import { removeStoredFiles } from '../messages/storedFiles';

const lifetime = 86_400_000;

/** As many as fit into the address of a request. */
const batchSize = 100;

/**
 * Empties all messages older than a day, on the server and on this phone; the other phone learns of it.
 * The day begins when a message goes out. Rejects where some may be left.
 */
export async function cleanupExpiredMessages(chat: ChatSession): Promise<void> {
  const { conversationId, shown } = chat;
  const now = serverNow();
  const end = now - lifetime;
  await loadAllStored(chat);
  const old = shown
    .since(-Infinity)
    .filter((message) => message.ts < end && !message.expired && !isWaiting(message));
  // First, as nobody else can do it, and afterwards nobody knows of them.
  if (!(await removeStoredFiles(chat, old))) {
    throw new Error('The connection was lost, so not everything is emptied yet. Please try again.');
  }
  await showAndSave(
    chat,
    old.map((message) => ({ ...message, ...expiredContent })),
  );
  await forgetDeleted(chat, old);
  await emptyOnServer(conversationId, end, now);
}

async function emptyOnServer(conversationId: string, end: number, now: number): Promise<void> {
  let emptied: string[] = [];
  do {
    const [last] = emptied;
    emptied = await markExpiredMessages(conversationId, end, batchSize, now);
    // Otherwise a server that keeps them would be asked for ever.
    if (last && emptied[0] === last) throw new Error('The server keeps expired messages.');
  } while (emptied.length === batchSize);
}
