import { getConversation } from '@/areas/messages/repositories/conversationsRepository';
import {
  deletedContent,
  markExpiredMessages,
} from '@/areas/messages/repositories/messagesRepository';
import { isWaiting } from '@/areas/messages/status';
import { fieldsOf } from '@/base/fields';
import { serverNow } from '@/server/clock';
import type { ChatSession } from '../chat.types';
import { forgetDeleted } from '../messages/forgetDeleted';
import { loadAllStored } from '../messages/loadAllStored';
import { showAndSave } from '../messages/showAndSave';
import { removeStoredFiles } from '../messages/storedFiles';

const lifetime = 86_400_000;

/** The fields of an expired message, as on the server. */
const expiredFields = { ...deletedContent, expired: true, caption: '', richDocument: null };

/** As many as fit into the address of a request. */
const batchSize = 100;

/**
 * Empties all messages older than a day, on the server and on this phone, if either person has
 * turned that on. The day begins when a message goes out. Never fails.
 */
export async function cleanupExpiredMessages(chat: ChatSession): Promise<void> {
  const { conversationId, contactUid, me, shown } = chat;
  try {
    const conversation = await getConversation(conversationId);
    const chosen = fieldsOf(conversation?.metadata?.disappearingMessages);
    if (chosen[me] !== '24h' && chosen[contactUid] !== '24h') return;
    const end = serverNow() - lifetime;
    await loadAllStored(chat);
    const old = shown
      .since(-Infinity)
      .filter((message) => message.ts < end && !message.expired && !isWaiting(message));
    // First, as nobody else can do it, and afterwards nobody knows of them.
    if (!(await removeStoredFiles(chat, old))) return;
    await showAndSave(
      chat,
      old.map((message) => ({ ...message, ...expiredFields })),
    );
    await forgetDeleted(chat, old);
    await emptyOnServer(conversationId, end);
  } catch (error) {
    console.error('[ChatView] expired messages could not be emptied', error);
  }
}

async function emptyOnServer(conversationId: string, end: number): Promise<void> {
  let emptied: string[] = [];
  do {
    const [last] = emptied;
    emptied = await markExpiredMessages(conversationId, end, batchSize);
    // Otherwise a server that keeps them would be asked for ever.
    if (last && emptied[0] === last) throw new Error('The server keeps expired messages.');
  } while (emptied.length === batchSize);
}
