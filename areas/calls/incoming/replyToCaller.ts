import type { ChatRef } from '@/areas/chat/chat.types';
import { keyForSending } from '@/areas/chat/keys/sendingKey';
import { announceMessage } from '@/areas/chat/sending/announceMessage';
import { newMessage } from '@/areas/chat/sending/newMessage';
import { sealMessage } from '@/areas/chat/sending/sealMessage';
import { transmit } from '@/areas/chat/sending/transmit';
import { convId } from '@/areas/messages/directConversationKey';
import { upsertLocalMessages } from '@/areas/messages/localMessages';
import { PlainFailure } from '@/base/failure';
import type { CallRecord } from '@/contract/calls';

export const maxReplyLength = 1000;

/**
 * Sends a chat message to the caller, and waits until the server has stored it. Repeat it with the
 * same id, so that the caller gets it only once.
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
  const message = newMessage(chat, {
    id,
    type: 'text',
    text,
    plainText: text,
    metadata: { incoming_call_reply_id: callId },
  });
  const key = await keyForSending(chat, { isNewest: true }).catch((error) => {
    console.warn('[CallReply] the chat has no key:', error);
    throw new PlainFailure(
      'Your secure reply key could not be opened. Open the caller’s chat to restore it, then retry.',
    );
  });
  const sent = await transmit(chat, message, sealMessage(chat, message, key));
  await upsertLocalMessages(chat.me, chat.conversationId, [sent]).catch((error) => {
    // The chat will load it from the server.
    console.warn('[CallReply] the message is not kept on this phone:', error);
  });
  void announceMessage(chat, sent);
}
