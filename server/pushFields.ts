import type { Href } from 'expo-router';

import { type Fields, firstText } from '@/base/fields';

/**
 * Senders of all ages call one value by several names, and each purpose knows names of its own. The
 * first that says something counts.
 */
const names = {
  type: ['type', 'notificationType'],
  conversationToOpen: [
    'conversationId',
    'conversation_id',
    'chatId',
    'chat_id',
    'groupId',
    'group_id',
  ],
  conversationToRead: ['conversationId', 'convId', 'chatId', 'groupId'],
  group: ['groupId'],
  contactToOpen: ['contactUid', 'contact_uid', 'senderUid', 'sender_uid', 'fromUid', 'from_uid'],
  sender: ['senderUid', 'fromUid'],
  receiver: ['receiverUid', 'recipientUid', 'toUid'],
  deliveredTo: [
    'toUid',
    'receiverUid',
    'recipientUid',
    'recipientOvUserId',
    'receiverOvUserId',
    'receiver_user_id',
  ],
  deliveredMessage: ['messageId', 'message_id'],
  messageToOpen: ['messageId', 'message_id', 'clientMessageId', 'client_message_id'],
  encryptedPreview: ['encryptedPreview', 'encrypted_preview', 'notificationCipher'],
  keyVersion: ['keyVersion', 'key_version', 'encryptionKeyVersion'],
  clearPreview: ['preview', 'body', 'text'],
  chatTitle: ['senderName', 'title'],
  noticeText: ['preview', 'body'],
  call: ['callId'],
  caller: ['callerName', 'fromName'],
  invitation: ['invitationId', 'invitation_id'],
  inAppMessage: ['inAppMessageId', 'in_app_message_id'],
};

export const pushText = (push: Fields, purpose: keyof typeof names): string =>
  firstText(push, ...names[purpose]);

/** Types are compared in small letters, but for the notices that show while the app is in front. */
export const pushType = (push: Fields): string => pushText(push, 'type').toLowerCase();

export const isChatType = (type: string): boolean => type === 'message' || type === 'chat_message';

/** A phone may still get what was sent to the person who used it before. */
export const isForUser = (userId: string, push: Fields): boolean =>
  ['', userId].includes(pushText(push, 'deliveredTo'));

/** The route that a tapped notification opens, by push type. It may also leave requests in the inbox. */
export type PushTargets = Record<string, (push: Fields) => Href>;
