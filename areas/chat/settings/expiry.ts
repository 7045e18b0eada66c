import { getConversation } from '@/areas/messages/repositories/conversationsRepository';
import { markExpiredMessages } from '@/areas/messages/repositories/messagesRepository';
import { fieldsOf } from '@/base/fields';
import type { ChatSession } from '../chat.types';
import { loadAllSaved } from '../messages/history';
import { showAndSave } from '../messages/showAndSave';

const lifetime = 86_400_000;

/** What remains of a message that has disappeared, on the phone as on the server. */
const gone = {
  expired: true,
  deleted: true,
  text: '',
  plainText: '',
  caption: '',
  richDocument: null,
  encryptedText: null,
  encrypted_text: null,
};

/** Where one of the two has set it so, empties what is older than a day. It never fails. */
export async function cleanupExpiredMessages(chat: ChatSession): Promise<void> {
  const { conversationId, contactUid, me, shown } = chat;
  try {
    const conversation = await getConversation(conversationId);
    const chosen = fieldsOf(conversation?.metadata?.disappearingMessages);
    if (chosen[me] !== '24h' && chosen[contactUid] !== '24h') return;
    const end = Date.now() - lifetime;
    await markExpiredMessages(conversationId, end);
    await loadAllSaved(chat);
    const old = shown.since(-Infinity).filter(({ ts, expired }) => ts < end && !expired);
    await showAndSave(
      chat,
      old.map((message) => ({ ...message, ...gone })),
    );
  } catch (error) {
    console.error('[ChatView] expired messages could not be emptied', error);
  }
}
