/*
 * Gives typed access to the server procedures that bring earlier conversation to a newcomer. After
 * a request is approved, a phone that has the history finds the transfer in its list, claims the
 * session with its device key and uploads the sealed messages; the recipient's phone fetches them
 * and acknowledges. The last three calls deal with key versions and key envelopes instead of
 * messages. Nothing is stored here: callers carry the request and session ids from one call to the
 * next.
 */
import type { ChatCipherText, GroupKeyEnvelopeRow } from '@/base/crypto';
import { forConversation, forSession, runGroup, wholeNumber } from './procedures';
import type {
  GroupHistoryRequest,
  HistoryTransfer,
  HistoryTransferClaim,
  SourceHistoryTransfer,
} from './records';

export const requestPastGroupConversation = (conversationId: string, fromAt?: string | null) =>
  runGroup('ov_group_request_history', {
    p_conversation_id: conversationId,
    p_requested_from_at: fromAt || null,
  });

export const listGroupHistoryRequests = forConversation<GroupHistoryRequest[]>(
  'ov_group_list_history_requests',
);

/**
 * Ends or a reason that are left out or empty are sent as null, so an empty text never arrives as
 * a date.
 */
export const decideGroupHistoryRequest = (
  requestId: string,
  approve: boolean,
  fromAt?: string | null,
  toAt?: string | null,
  reason?: string,
) =>
  runGroup('ov_group_decide_history_request', {
    p_request_id: requestId,
    p_approve: approve,
    p_approved_from_at: fromAt || null,
    p_approved_to_at: toAt || null,
    p_reason: reason || null,
  });

export const listHistoryTransfersForSource = forConversation<SourceHistoryTransfer[]>(
  'ov_group_list_history_transfers_for_source',
);

/**
 * Comes before the upload, because the answer holds the recipient_device_keys that the envelopes
 * have to be sealed for.
 */
export const claimHistoryTransfer = (sessionId: string, sourceDeviceKeyId: string) =>
  runGroup<HistoryTransferClaim>('ov_group_claim_history_transfer', {
    p_session_id: sessionId,
    p_source_device_key_id: sourceDeviceKeyId,
  });

export const uploadHistoryTransfer = (upload: {
  sessionId: string;
  payloadCiphertext: ChatCipherText;
  recipientEnvelopes?: GroupKeyEnvelopeRow[];
  messageCount: number;
  payloadDigest?: string | null;
}) =>
  runGroup('ov_group_upload_history_transfer', {
    p_session_id: upload.sessionId,
    p_payload_ciphertext: upload.payloadCiphertext,
    p_recipient_envelopes: upload.recipientEnvelopes || [],
    p_message_count: wholeNumber(upload.messageCount),
    p_payload_digest: upload.payloadDigest || null,
  });

export const getMyHistoryTransfers = forConversation<HistoryTransfer[]>(
  'ov_group_get_my_history_transfers',
);
export const acknowledgeHistoryTransfer = forSession('ov_group_ack_history_transfer');

export const listHistoryKeyVersionsForRequest = (requestId: string) =>
  runGroup<number[]>('ov_group_history_key_versions_for_request', { p_request_id: requestId });

/**
 * Each call brings one key version to one device, so 2 versions for 3 devices take 6 calls.
 */
export const addHistoryKeyEnvelope = (
  requestId: string,
  keyVersion: number,
  envelope: GroupKeyEnvelopeRow,
) =>
  runGroup('ov_crypto_add_history_envelope', {
    p_request_id: requestId,
    p_key_version: keyVersion,
    p_recipient_device_key_id: envelope.recipient_device_key_id,
    p_encrypted_key: envelope.encrypted_key,
    p_nonce: envelope.nonce,
    p_sender_public_key: envelope.sender_public_key,
  });

export const listMyHistoryKeyVersions = forConversation<number[]>(
  'ov_group_list_my_history_key_versions',
);
