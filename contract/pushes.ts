import { natural, optional, string } from 'decoders';

import { apiPath } from './api';
import { text } from './values';

const shownByApp = [
  'message',
  'chat_message',
  'incoming_call',
  'call_ended',
  'call_missed',
  'missed_call',
];

/**
 * Chats and calls: the app opens the sealed text, or rings. What all others say, Android shows by itself while the
 * app is away.
 */
export const isShownByApp = (type: string): boolean => shownByApp.includes(type);

/** Short, as another attempt follows. */
const push = { envelope: 'none', deadline: 8000 } as const;

/** Asks for the push of a stored message. The server reads most fields from the message itself. */
const ofMessage = {
  messageId: string,
  conversationId: text,
  /** In a direct chat, its key. */
  convId: optional(string),
  /** In a group, its id. */
  groupId: optional(string),
  senderUid: text,
  senderName: text,
  recipientOvUserId: optional(string),
  receiverOvUserId: optional(string),
  messageType: text,
  type: optional(string),
  /** In milliseconds. */
  timestamp: optional(natural),
  /** Never the text itself: "New message". */
  preview: text,
  body: text,
  /** Sealed for the receivers; "" without one. */
  encryptedPreview: text,
  keyVersion: text,
};
export const announceMessage = apiPath('POST /push/message', { request: ofMessage, ...push });
export const announceGroupMessage = apiPath('POST /push/group-message', {
  request: ofMessage,
  ...push,
});

/** Phones have no session while showing a notification: the push's token takes its place. */
export const confirmDelivery = apiPath('POST /push/message-delivered', {
  request: { messageId: string, receiverUid: string, deliveryAckToken: string },
  isAnonymous: true,
  ...push,
});
