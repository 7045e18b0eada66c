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
