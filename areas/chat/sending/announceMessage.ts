import { upsertConversation } from '@/areas/messages/repositories/conversationsRepository';
import { sealedPreview } from '@/areas/messages/secrecy';
import type { ChatRef } from '../chat.types';
import { loadAllMessages, saveMessages } from '../messages/saveMessages';
import type { LocalChatMessage } from '../messages/shownMessages';
import { pushWithRetries } from './push';

/**
 * Sends the push and updates the conversation. If the app is closed before that, the outbox does
 * it.
 */
export async function announceMessage(chat: ChatRef, message: LocalChatMessage): Promise<void> {
  const { conversationId, contactUid } = chat;
  if (!chat.isGroup) void updateConversation(chat, message);
  await pushWithRetries({
    conversationId,
    contactUid,
    messageId: message.supabaseId ?? '',
    messageType: message.type ?? 'text',
    timestamp: message.ts,
    encryptedPreview: message.encryptedPreview ?? '',
    keyVersion: message.encryptionKeyVersion ?? 1,
  });
  await writeAnnounced(chat, message.id);
}

async function writeAnnounced(chat: ChatRef, id: string): Promise<void> {
  try {
    // Read it again: the push may have taken a while, and the message may have changed.
    const stored = (await loadAllMessages(chat)).findLast((message) => message.id === id);
    if (stored) await saveMessages(chat, [{ ...stored, encryptedPreview: null }]);
  } catch (error) {
    console.warn('[ChatView] message state could not be stored', error);
  }
}

/** Updates the conversation's last message, which lists show. Not awaited by anyone. */
async function updateConversation(chat: ChatRef, message: LocalChatMessage): Promise<void> {
  const { me, conversationId, contactUid } = chat;
  try {
    await upsertConversation({
      conversation_key: conversationId,
      type: 'direct',
      participants: [me, contactUid],
      last_message: sealedPreview,
      last_message_type: message.type,
      last_sender_user_id: me,
      last_ts: message.ts,
    });
  } catch (error) {
    console.warn('[ChatView] conversation preview update failed', error);
  }
}
