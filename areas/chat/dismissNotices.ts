import { notifications } from '@/platform/notifications/notifications';
import { isChatType, pushText, pushType } from '@/server/pushFields';
import type { ChatConversation } from './chat.types';

/** Dismisses the notifications of a chat that was read, or read up to a time in milliseconds. */
export async function dismissChatNotices(chat: ChatConversation, until = Infinity): Promise<void> {
  await notifications.dismissWhere((push) => {
    if (!isChatType(pushType(push)) || Number(push.timestamp) > until) return false;
    const group = pushText(push, 'group');
    return chat.isGroup ? group === chat.uid : !group && pushText(push, 'sender') === chat.ovUserId;
  });
}
