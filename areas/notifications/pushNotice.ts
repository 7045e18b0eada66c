import { listCache } from '@/areas/conversations/onPhone/listCache';
import { messagesKeyOf } from '@/areas/conversations/records';
import { sealedPreview } from '@/areas/messages/secrecy';
import type { Fields } from '@/base/fields';
import type { Notice } from '@/platform/notifications/notifications.types';
import { isChatType, pushText, pushType } from '@/server/pushFields';
import { CHAT_CHANNEL } from './channels';

/** The notification for a push. A repeated push replaces the first one. */
export const noticeOf = (push: Fields, title = '', body = sealedPreview): Notice => ({
  id: `chat:${pushText(push, 'deliveredMessage') || JSON.stringify(push)}`,
  channelId: CHAT_CHANNEL,
  title: pushText(push, 'chatTitle') || title || 'Orvanta',
  body,
  data: push,
  isChat: isChatType(pushType(push)),
});

/** The same for a chat message. In a group the title names only its author, so the group is added. */
export async function chatNoticeOf(
  owner: string,
  push: Fields,
  ...words: [title?: string, body?: string]
): Promise<Notice> {
  const group = pushText(push, 'group');
  const listed = group ? await listCache.load(owner).catch(() => []) : [];
  const subtitle = listed.find((conversation) => messagesKeyOf(conversation) === group)?.groupName;
  return { ...noticeOf(push, ...words), subtitle };
}
