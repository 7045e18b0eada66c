import { normalizeLocalMessage } from '@/areas/messages/localMessages';
import type { LocalMessage } from '@/areas/messages/records';
import { randomUuid } from '@/platform/security/random';
import type { ChatRef } from '../chat.types';

/** A message by this person that is yet to be sent. Its id stays the same everywhere. */
export function newMessage(
  { me, isGroup, contactUid, conversationId }: ChatRef,
  content: Partial<LocalMessage>,
): LocalMessage {
  const id = content.id ?? randomUuid();
  const message: LocalMessage = {
    ts: Date.now(),
    metadata: {},
    ...content,
    id,
    localId: id,
    conversationId,
    sender: me,
    senderOvUserId: me,
    senderName: 'You',
    ...(isGroup ? { groupId: conversationId } : { receiverOvUserId: contactUid }),
    status: 'sending',
  };
  return normalizeLocalMessage(conversationId, message) ?? message;
}
