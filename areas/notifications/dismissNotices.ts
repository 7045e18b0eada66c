/*
 * Picks a chat's notifications by the fields of their pushes.
 */
import type { ChatConversation } from '@/areas/chat';
import { notifications } from '@/platform/notifications/notifications';
import { isChatType, pushText, pushType } from '@/server/pushFields';

/** Dismisses the notifications of a chat that was opened. */
export async function dismissChatNotices(chat: ChatConversation): Promise<void> {
  await notifications.dismissWhere((push) => {
    if (!isChatType(pushType(push))) return false;
    const group = pushText(push, 'group');
    // Group messages have a sender too, so without `!group` opening Bob's chat would also dismiss
    // what he wrote in groups.
    return chat.isGroup ? group === chat.uid : !group && pushText(push, 'sender') === chat.ovUserId;
  });
}
