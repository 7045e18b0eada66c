/*
 * Checks whether a call may start from a chat and, if so, leaves it in the inbox as a pending
 * outgoing call. Each refusal shows an alert and returns before anything is left there.
 */
import { currentContactPresence } from '@/areas/people/presence/contactPresence';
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
  // Only this exact status stops the call; an unknown presence doesn't.
  if (currentContactPresence(contactUid)?.status === 'no_longer_on_orvanta') {
    return brovikAlertAlert(
      'Contact unavailable',
      'This historical Orvanta identity is no longer active. If this person has returned, re-sync the new identity from Contacts first.',
    );
  }
  const state = chat.store.getState();
  if (!mayParticipate(chat, state)) {
    // Nobody has left while the membership is still being checked.
    const text = state.membershipChecked
      ? participationLockText(chat, state)
      : 'Active group membership is required.';
    return brovikAlertAlert('Group call unavailable', text);
  }
  // A group is called by its conversation id, a single contact by uid. A group without a picture
  // of its own falls back to the contact's avatar, then to an empty string.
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
