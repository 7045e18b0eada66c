import { normalizeLocalMessage } from '@/areas/messages/localMessages';
import type { LocalMessage } from '@/areas/messages/records';
import { randomUuid } from '@/platform/security/random';
import { serverNow } from '@/server/clock';
import type { ChatRef, ChatState } from '../chat.types';

/** A message by this person that is yet to be sent. Its id stays the same everywhere. */
export function newMessage(
  { me, isGroup, contactUid, conversationId }: ChatRef,
  content: Partial<LocalMessage>,
): LocalMessage {
  const id = content.id ?? randomUuid();
  const message: LocalMessage = {
    ts: serverNow(),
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

/** After the last message, though this phone's clock may be behind. */
export const timeOfNext = ({ messages }: ChatState): number =>
  Math.max(serverNow(), (messages.at(-1)?.ts ?? 0) + 1);
