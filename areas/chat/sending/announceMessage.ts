import { openLocalMessages, upsertLocalMessages } from '@/areas/messages/localMessages';
import type { LocalMessage } from '@/areas/messages/records';
import { upsertConversation } from '@/areas/messages/repositories/conversationsRepository';
import { sealedPreview } from '@/areas/messages/secrecy';
import type { ChatRef } from '../chat.types';
import { pushWithRetries } from './push';

/**
 * Sends the push and updates the conversation. If the app is closed before that, the outbox does
 * it.
 */
export async function announceMessage(chat: ChatRef, message: LocalMessage): Promise<void> {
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

async function writeAnnounced({ me, conversationId }: ChatRef, id: string): Promise<void> {
  try {
    // Read it again: the push may have taken a while, and the message may have changed.
    const stored = (await openLocalMessages(me, conversationId)).findLast((one) => one.id === id);
    if (!stored) return;
    await upsertLocalMessages(me, conversationId, [{ ...stored, encryptedPreview: null }]);
  } catch (error) {
    console.warn('[ChatView] message state could not be stored', error);
  }
}

/** Updates the conversation's last message, which lists show. Not awaited by anyone. */
async function updateConversation(chat: ChatRef, message: LocalMessage): Promise<void> {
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
