/*
 * Maps both kinds of message push to one handler, which leaves the ids from the push in the inbox
 * before it returns the route of the messages screen.
 */
import type { Fields } from '@/base/fields';
import { chatsRoute } from '@/navigation/chatsRoute';
import { inbox } from '@/navigation/inbox';
import { type PushTargets, pushText } from '@/server/pushFields';

function openChat(push: Fields) {
  inbox.leave({
    pendingMessageConvId: pushText(push, 'conversationToOpen'),
    pendingMessageContactUid: pushText(push, 'contactToOpen'),
    pendingMessageId: pushText(push, 'messageToOpen'),
  });
  return chatsRoute('/(tabs)/messages');
}

export const conversationTargets: PushTargets = { message: openChat, chat_message: openChat };
