/*
 * Reports a chat message as delivered, through the group's service or the message's own status.
 */
import { markGroupMessageDelivered } from '@/areas/groups/groupService';
import { updateMessageStatus } from '@/areas/messages/repositories/messagesRepository';
import { fieldsOf } from '@/base/fields';
import { isChatType, pushText, pushType } from '@/server/pushFields';

/** Sends the delivery receipt of a message. Never fails. */
export async function acknowledgeDeliveredMessage(
  payload: unknown,
  receiverId: string,
): Promise<void> {
  const push = fieldsOf(payload);
  const messageId = pushText(push, 'deliveredMessage');
  // Callers pass on pushes of other types too, which have no receipt.
  if (!isChatType(pushType(push)) || !messageId || !receiverId) return;
  try {
    if (pushText(push, 'group')) await markGroupMessageDelivered(messageId);
    else await updateMessageStatus(messageId, 'delivered', { delivered_at: Date.now() });
  } catch (error) {
    // Not thrown on, because the foreground handler awaits this before it shows the notice.
    console.warn('[Notifications] delivery ack failed:', error);
  }
}
