import { inbox } from '@/navigation/inbox';
import type { ChatConversation, ChatSession } from '..';
import { chatName } from './header/chatName';

/** Hands the call to the part of the app that makes calls. */
export const startChatCall = (
  chat: ChatSession,
  contact: ChatConversation,
  isVideo: boolean,
): void =>
  inbox.leave({
    pendingOutgoingCall: {
      ovUserId: chat.contactUid,
      name: chatName(contact),
      avatar: contact.avatar || '',
      isVideo,
    },
  });
