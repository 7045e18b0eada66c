import { normalizeLocalMessage } from '@/areas/messages/localMessages';
import type { LocalMessage } from '@/areas/messages/records';
import { randomUuid } from '@/platform/security/random';
import type { ChatRef, ChatState } from '../chat.types';

/** In milliseconds. */
const maxClockDifference = 600_000;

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

/** At least the last message's time plus one: the other phone's clock may be a little ahead. */
export function timeOfNext({ messages }: ChatState): number {
  const now = Date.now();
  const last = messages.at(-1)?.ts ?? 0;
  return last >= now && last - now < maxClockDifference ? last + 1 : now;
}
