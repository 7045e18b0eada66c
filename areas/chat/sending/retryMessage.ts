import type { ChatMessage, LocalMessage } from '@/areas/messages/records';
import type { ChatSession } from '../chat.types';
import { needsUpload } from '../media/attachment';
import { deliverInOrder } from './deliverInOrder';
import { saveUnsent } from './saveUnsent';
import { deliverMedia } from './sendMedia';

/** Sends a failed or queued message again. */
export async function retryMessage(chat: ChatSession, { id }: ChatMessage): Promise<void> {
  const message = chat.shown.find(id);
  if (!message) return;
  const again: LocalMessage = {
    ...message,
    status: 'sending',
    failed: false,
    retryingAt: Date.now(),
    // It may have failed because a mentioned person has left.
    mentionTokens: [],
  };
  await saveUnsent(chat, again);
  await (needsUpload(again) ? deliverMedia(chat, again) : deliverInOrder(chat, again));
}
