import type { ChatMessage, LocalMessage } from '@/areas/messages/records';
import { saveMessageForUser } from '@/areas/messages/repositories/savedMessagesRepository';
import { withoutTexts } from '@/areas/messages/secrecy';
import { normalizeMessage } from '@/areas/messages/toRow';
import type { ChatSession } from '../chat.types';
import { loadAllStored } from './history';
import { showAndSave } from './showAndSave';

/**
 * Saves messages for the person. The server gets them as encrypted as they were sent; what can be
 * read stays on this phone.
 */
export async function saveMessages(
  chat: ChatSession,
  messages: readonly ChatMessage[],
): Promise<void> {
  for (const message of messages) {
    const savedAt = Date.now();
    const sealed = withoutTexts({ ...message, metadata: {} });
    await saveMessageForUser({
      owner_uid: chat.me,
      conversation_id: chat.conversationId,
      message_id: message.id,
      message: { ...normalizeMessage(sealed), savedAt },
      saved_at: savedAt,
    });
    await showAndSave(chat, [{ ...(message as LocalMessage), savedAt }]);
  }
}

/** The conversation's saved messages on this phone, the last saved first. */
export async function findSavedMessages(chat: ChatSession): Promise<LocalMessage[]> {
  if (!chat.shown.isWhole) await loadAllStored(chat);
  return chat.shown
    .since(-Infinity)
    .filter(({ savedAt, deleted, expired }) => savedAt && !deleted && !expired)
    .sort((one, other) => (other.savedAt ?? 0) - (one.savedAt ?? 0));
}
