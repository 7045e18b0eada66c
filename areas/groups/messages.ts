/*
 * Wraps the group procedures for messages, receipts, system events, typing and mentions in typed
 * functions. Each one maps its arguments to `p_` parameters and hands them to `runGroup`, directly
 * or through `forConversation`, so a server error reaches the caller as a rejected promise.
 * Nothing is kept here between calls. Optional arguments are filled in first, so a procedure gets
 * null or a default rather than undefined.
 */
import type { ChatCipherText } from '@/base/crypto';
import { forConversation, limitOf, now, runGroup, wholeNumber } from './procedures';
import type {
  GroupMention,
  GroupMessageReceipt,
  GroupMessageRow,
  GroupReceiptSummary,
  GroupSystemEventRow,
  GroupTypingRow,
} from './records';

/**
 * The caller encrypts the text beforehand; it is passed on as it is. The defaults use `||`, so an
 * empty `messageType` becomes 'text', a `keyVersion` of 0 becomes 1 and an empty reply id becomes
 * null.
 */
export const sendGroupMessage = (message: {
  conversationId: string;
  clientMessageId: string;
  encryptedText: ChatCipherText;
  messageType?: string;
  keyVersion?: number;
  metadata?: object;
  replyToMessageId?: string | null;
}) =>
  runGroup<GroupMessageRow>('ov_group_send_message', {
    p_conversation_id: message.conversationId,
    p_client_message_id: message.clientMessageId,
    p_encrypted_text: message.encryptedText,
    p_message_type: message.messageType || 'text',
    p_key_version: message.keyVersion || 1,
    p_metadata: message.metadata || {},
    p_reply_to_message_id: message.replyToMessageId || null,
  });

/** Newest first. */
export const listGroupMessages = (conversationId: string, limit?: number, before?: string | null) =>
  runGroup<GroupMessageRow[]>('ov_group_list_messages', {
    p_conversation_id: conversationId,
    p_before: before || null,
    p_limit: limitOf(limit, 40, 200),
  });

export const unsendGroupMessage = (messageId: string) =>
  runGroup('ov_group_unsend_message', { p_message_id: messageId });

/** Reacts to a message that came with past conversation, or stars it. */
export const markPastGroupMessage = (conversationId: string, messageId: string, marks: object) =>
  runGroup('ov_group_mark_past_message', {
    p_conversation_id: conversationId,
    p_message_id: messageId,
    p_marks: marks,
  });

/**
 * The time is this device's clock at the moment of the call, in UTC.
 */
export const markGroupMessageDelivered = (messageId: string) =>
  runGroup('ov_group_mark_message_delivered', { p_message_id: messageId, p_delivered_at: now() });

export const markGroupConversationRead = (conversationId: string, lastMessageId?: string | null) =>
  runGroup('ov_group_mark_conversation_read', {
    p_conversation_id: conversationId,
    p_last_message_id: lastMessageId || null,
    p_read_at: now(),
  });

/**
 * Gives rows that name a recipient, while `listGroupReceiptSummary` gives one combined status for
 * a message.
 */
export const getGroupMessageInfo = (messageId: string) =>
  runGroup<GroupMessageReceipt[]>('ov_group_message_info', { p_message_id: messageId });

/**
 * A limit of 0 falls back to 100, -5 is raised to 1 and 1000 is cut to 300.
 */
export const listGroupReceiptSummary = (conversationId: string, limit?: number) =>
  runGroup<GroupReceiptSummary[]>('ov_group_list_receipt_summary', {
    p_conversation_id: conversationId,
    p_limit: limitOf(limit, 100, 300),
  });

/**
 * The ceiling is higher than for receipts: 400 stays 400 here.
 */
export const listGroupSystemEvents = (conversationId: string, limit?: number) =>
  runGroup<GroupSystemEventRow[]>('ov_group_list_system_events', {
    p_conversation_id: conversationId,
    p_limit: limitOf(limit, 100, 500),
  });

/** `typingAt` is a time in milliseconds; 0 ends the typing. */
export const setGroupTyping = (conversationId: string, typingAt: number) =>
  runGroup('ov_group_set_typing', {
    p_conversation_id: conversationId,
    p_typing_at: wholeNumber(typingAt),
  });

export const listGroupTyping = forConversation<GroupTypingRow[]>('ov_group_list_typing');

/**
 * Anything but an array, such as null or a single string, is sent as an empty list. The elements
 * themselves aren't checked.
 */
export const resolveGroupMentions = (conversationId: string, tokens: unknown) =>
  runGroup<GroupMention[]>('ov_group_resolve_mentions', {
    p_conversation_id: conversationId,
    p_tokens: Array.isArray(tokens) ? tokens : [],
  });

/**
 * The result is typed as void, so a caller can only act on whether the promise rejects.
 */
export const authorizeGroupAttachment = forConversation('ov_group_authorize_attachment');
