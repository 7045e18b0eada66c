import { openLocalMessages, upsertLocalMessages } from '@/areas/messages/localMessages';
import type { LocalMessage } from '@/areas/messages/records';
import type { ChatRef } from '../chat.types';
import { pushWithRetries } from './push';

/** Sends the push. If the app is closed before that, the outbox does it. */
export async function announceMessage(chat: ChatRef, message: LocalMessage): Promise<void> {
  const { conversationId, contactUid } = chat;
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
