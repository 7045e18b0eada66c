/*
 * Wraps the server's procedures for private discussions in typed functions. Arguments go to
 * runGroup under names that begin with p_, while forSession builds the functions called with just
 * a session id. Missing options are replaced by null or a default on the way. No encryption
 * happens here: keys come in as envelopes and texts as ciphertext.
 */
import type { ChatCipherText, GroupKeyEnvelopeRow } from '@/base/crypto';
import { forSession, limitOf, now, runGroup, wholeNumber } from './procedures';
import type { GroupSeclusion, MemberDeviceKey, SeclusionMessage } from './records';

/** Starts a discussion that is hidden from some members. Returns its session id. */
export const createGroupSeclusion = (seclusion: {
  parentConversationId: string;
  excludedUserIds: string[];
  /**
   * An empty title is treated like a missing one, and both are sent as null.
   */
  title?: string;
  purpose?: string;
}) =>
  runGroup<string>('ov_group_create_seclusion', {
    p_parent_conversation_id: seclusion.parentConversationId,
    p_excluded_user_ids: seclusion.excludedUserIds,
    p_title: seclusion.title || null,
    p_purpose: seclusion.purpose || null,
  });

/** The ids of the groups in whose private discussions something is new. */
export const listPrivateNews = () => runGroup<string[]>('ov_group_list_private_news', {});

/**
 * An open discussion learns of its end from this list, so it depends on closed ones being listed
 * with their status.
 */
export const listMyGroupSeclusions = (parentConversationId: string) =>
  runGroup<GroupSeclusion[]>('ov_group_list_my_seclusions', {
    p_parent_conversation_id: parentConversationId,
  });

/**
 * Typed as plain objects: callers can count the participants but not read their fields without
 * narrowing.
 */
export const getGroupSeclusionParticipants = forSession<object[]>(
  'ov_group_get_seclusion_participants',
);
/**
 * Lists the phones for which a new key is sealed. The excluded member's are not among them.
 */
export const listSeclusionMemberCryptoKeys = forSession<MemberDeviceKey[]>(
  'ov_crypto_list_seclusion_member_keys',
);

/**
 * The reply is untyped until wholeNumber has made a number of it. resolveSeclusionKey reads 0 as
 * "no key yet" and creates one.
 */
export const getActiveSeclusionKeyVersion = async (sessionId: string) =>
  wholeNumber(
    await runGroup<unknown>('ov_crypto_get_active_seclusion_key_version', {
      p_session_id: sessionId,
    }),
  );

/**
 * A version can be published once. The refusal of a second attempt is what makes phones that
 * create keys at the same moment agree on one.
 */
export const publishSeclusionKey = (
  sessionId: string,
  keyVersion: number,
  envelopes: GroupKeyEnvelopeRow[],
) =>
  runGroup('ov_crypto_publish_seclusion_key', {
    p_session_id: sessionId,
    p_key_version: keyVersion,
    p_envelopes: envelopes,
  });

/**
 * Null means that this phone has no envelope for that version and can't read the discussion yet.
 */
export const getMySeclusionEnvelope = (sessionId: string, keyVersion: number, deviceId: string) =>
  runGroup<GroupKeyEnvelopeRow | null>('ov_crypto_get_my_seclusion_envelope', {
    p_session_id: sessionId,
    p_key_version: keyVersion,
    p_device_id: deviceId,
  });

export const sendSeclusionMessage = (message: {
  sessionId: string;
  /**
   * Must stay the same when a message is sent again: the server keeps one message per repeated id.
   */
  clientMessageId: string;
  messageType?: string;
  encryptedText: ChatCipherText;
  keyVersion: number;
  replyToMessageId?: string | null;
  metadata?: object;
}) =>
  runGroup('ov_group_send_seclusion_message', {
    p_session_id: message.sessionId,
    p_client_message_id: message.clientMessageId,
    p_message_type: message.messageType || 'text',
    p_encrypted_text: message.encryptedText,
    p_key_version: message.keyVersion,
    p_reply_to_message_id: message.replyToMessageId || null,
    p_metadata: message.metadata || {},
  });

export const listSeclusionMessages = (sessionId: string, limit?: number, before?: string | null) =>
  runGroup<SeclusionMessage[]>('ov_group_list_seclusion_messages', {
    p_session_id: sessionId,
    p_before: before || null,
    p_limit: limitOf(limit, 50, 200),
  });

/**
 * Delivery is reported per message, with the time of this call.
 */
export const markSeclusionMessageDelivered = (messageId: string) =>
  runGroup('ov_group_mark_seclusion_delivered', { p_message_id: messageId, p_delivered_at: now() });

/**
 * Reading is reported for the whole session, and this clears its news.
 */
export const markSeclusionRead = (sessionId: string) =>
  runGroup('ov_group_mark_seclusion_read', { p_session_id: sessionId, p_read_at: now() });

export const closeGroupSeclusion = forSession('ov_group_close_seclusion');
