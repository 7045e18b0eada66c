import { directPairOf } from '@/areas/messages/directConversationKey';
import type { ChatRef } from './chat.types';

/** A conversation by its id in the phone's storage. */
export function chatRefOf(me: string, conversationId: string): ChatRef {
  const pair = directPairOf(conversationId);
  const contactUid = pair?.find((id) => id !== me) ?? '';
  return { me, conversationId, isGroup: !pair, contactUid };
}
