import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { inbox } from '@/navigation/inbox';
import type { ChatConversation, ChatSession } from '..';
import { mayParticipate, participationLockText } from '../status';
import { chatName } from './header/chatName';

/** Hands the call to the part of the app that makes calls. */
export function startChatCall(
  chat: ChatSession,
  contact: ChatConversation,
  isVideo: boolean,
): void {
  const { isGroup, contactUid, conversationId } = chat;
  const state = chat.store.getState();
  if (!mayParticipate(chat, state)) {
    return brovikAlertAlert('Group call unavailable', participationLockText(chat, state));
  }
  inbox.leave({
    pendingOutgoingCall: {
      ovUserId: isGroup ? conversationId : contactUid,
      name: chatName(contact),
      avatar: (isGroup && contact.groupAvatar) || contact.avatar || '',
      isVideo,
      isGroup,
    },
  });
}
