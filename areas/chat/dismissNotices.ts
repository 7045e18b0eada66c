import { notifications } from '@/platform/notifications/notifications';
import { isChatType, pushText, pushType } from '@/server/pushFields';
import type { ChatConversation } from './chat.types';

/** Dismisses the notifications of a chat that was opened. */
export async function dismissChatNotices(chat: ChatConversation): Promise<void> {
  await notifications.dismissWhere((push) => {
    if (!isChatType(pushType(push))) return false;
    const group = pushText(push, 'group');
    return chat.isGroup ? group === chat.uid : !group && pushText(push, 'sender') === chat.ovUserId;
  });
}
