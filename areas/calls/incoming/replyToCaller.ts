import type { ChatRef } from '@/areas/chat/chat.types';
import { resolveKey } from '@/areas/chat/keys/resolveKey';
import { saveMessages } from '@/areas/chat/messages/saveMessages';
import type { LocalChatMessage } from '@/areas/chat/messages/shownMessages';
import { announceMessage } from '@/areas/chat/sending/announceMessage';
import { sealMessage } from '@/areas/chat/sending/sealMessage';
import { transmit } from '@/areas/chat/sending/transmit';
import { convId } from '@/areas/messages/directConversationKey';
import type { CallRecord } from '@/contract/calls';

export const maxReplyLength = 1000;

/**
 * Writes to the caller in the chat of the two, instead of answering. Fails unless the server has
 * confirmed the message; repeated with the same id, it is stored once.
 */
export async function sendIncomingCallReply(
  { callId, callerOvUserId, calleeOvUserId }: CallRecord,
  text: string,
  id: string,
): Promise<void> {
  const chat: ChatRef = {
    me: calleeOvUserId,
    contactUid: callerOvUserId,
    conversationId: convId(calleeOvUserId, callerOvUserId),
    isGroup: false,
  };
  const message: LocalChatMessage = {
    id,
    localId: id,
    conversationId: chat.conversationId,
    senderOvUserId: chat.me,
    type: 'text',
    status: 'sending',
    ts: Date.now(),
    text,
    plainText: text,
    metadata: { incoming_call_reply_id: callId },
  };
  const sealed = sealMessage(chat, message, await resolveKey(chat), text);
  const stored = await transmit(chat, sealed);
  const sent: LocalChatMessage = {
    ...sealed,
    ts: stored.ts,
    serverId: stored.id,
    supabaseId: stored.id,
    status: 'sent',
  };
  await saveMessages(chat, [sent]).catch((error) => {
    // The chat gets it from the server.
    console.warn('[CallReply] the message is not kept on this phone:', error);
  });
  void announceMessage(chat, sent);
}
