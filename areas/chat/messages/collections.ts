import type { ChatMessage, LocalMessage } from '@/areas/messages/records';
import { saveMessageForUser } from '@/areas/messages/repositories/savedMessagesRepository';
import { withoutTexts } from '@/areas/messages/secrecy';
import { normalizeMessage } from '@/areas/messages/toRow';
import type { ChatSession } from '../chat.types';
import { mediaTypeOf } from '../media/attachment';
import { sealedFileOf } from '../media/fileDetails';
import { loadAllStored } from './loadAllStored';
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
    const metadata = { sealed_file: sealedFileOf(message) || null };
    const sealed = withoutTexts({ ...message, metadata });
    await saveMessageForUser({
      owner_uid: chat.me,
      conversation_id: chat.conversationId,
      message_id: message.id,
      message: {
        ...normalizeMessage(sealed),
        savedAt,
        conversationId: chat.conversationId,
        contactUid: chat.contactUid,
        contactName: chat.conversation.name ?? '',
      },
      saved_at: savedAt,
    });
    await showAndSave(chat, [{ ...(message as LocalMessage), savedAt }]);
  }
}

/** All messages of the conversation on this phone that still have their content. */
async function findMessages(
  chat: ChatSession,
  isWanted: (message: LocalMessage) => boolean,
): Promise<LocalMessage[]> {
  if (!chat.shown.isWhole) await loadAllStored(chat);
  return chat.shown
    .since(-Infinity)
    .filter((message) => !message.deleted && !message.expired && isWanted(message));
}

/** The last saved first. */
export async function findSavedMessages(chat: ChatSession): Promise<LocalMessage[]> {
  const messages = await findMessages(chat, ({ savedAt }) => Boolean(savedAt));
  return messages.sort((one, other) => (other.savedAt ?? 0) - (one.savedAt ?? 0));
}

/** The newest first, whoever starred them. */
export async function findStarredMessages(chat: ChatSession): Promise<LocalMessage[]> {
  return (await findMessages(chat, ({ starredBy }) => Boolean(starredBy?.length))).reverse();
}

/** Photos, videos, sounds and documents, the newest first. */
export async function findSharedMedia(chat: ChatSession): Promise<LocalMessage[]> {
  return (await findMessages(chat, (message) => mediaTypeOf(message) !== null)).reverse();
}
