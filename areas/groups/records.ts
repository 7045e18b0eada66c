/*
 * Declares the shapes in which group data arrives: members, invitations, messages, receipts, side
 * discussions and transfers of earlier messages. They exist only for the compiler, so a row that
 * differs from them goes unnoticed at run time. Rows point to each other by plain string ids, and
 * the field names stay in snake case because other code, such as `isStillMember`, reads the rows
 * directly.
 */
import type { GroupKeyEnvelopeRow } from '@/base/crypto';
import type { Fields } from '@/base/fields';

/**
 * `isManager` treats the first two alike.
 */
export type GroupRole = 'owner' | 'administrator' | 'member';

export interface GroupInfo {
  /**
   * Read it through `ownRole`, which ignores it unless the membership has been checked and is
   * active.
   */
  caller_group_role: GroupRole;
  group_name: string;
  group_type: string;
  purpose: string;
  description: string;
  group_image_url: string | null;
  creator_display_name: string;
  created_at: string;
}

interface HistoryRange {
  from: string;
  to: string;
}

export interface GroupMembershipState {
  /** Only "active" members may take part. */
  member_status: string;
  /**
   * `isActiveMember` compares this with false, so a missing value counts as an active group.
   */
  group_active: boolean;
  group_role: GroupRole;
  joined_at: string | null;
  approved_history_ranges: HistoryRange[];
  is_creator: boolean;
  has_history_gap: boolean;
  latest_history_request: { status: string } | null;
  can_request_history: boolean;
  can_send: boolean;
}

export interface GroupPreferences {
  muted: boolean;
  archived: boolean;
}

export interface GroupMemberRow {
  membership_id: string;
  user_id: string;
  display_name: string;
  photo_url: string | null;
  group_role: GroupRole;
  /**
   * A missing or empty status counts as 'active' in `isStillMember`. With any other value the row
   * is left out of `memberCount`.
   */
  member_status?: string;
}

export interface GroupInvitation {
  conversation_id: string;
  invitation_id: string;
  invited_user_id: string;
  invited_display_name: string;
  invited_photo_url: string | null;
  invitation_status: string;
  proposed_role: string;
  inviter_display_name: string;
  group_name: string;
  group_type: string;
  group_image_url: string | null;
  purpose: string;
  description: string;
  expires_at: string;
  created_at: string;
}

/** A row of `ov_messages`. */
export interface GroupMessageRow {
  id: string;
  conversation_id: string;
  sender_user_id: string;
  group_id: string;
  client_message_id: string | null;
  /**
   * Can be null, so test it before decrypting.
   */
  encrypted_text: string | null;
  message_type: string;
  reply_to_message_id: string | null;
  reply_to_external_id: string | null;
  metadata: Fields;
  status: string;
  sent_at: string;
  created_at: string;
}

export interface GroupMessageReceipt {
  message_id: string;
  recipient_user_id: string;
  recipient_display_name: string;
  recipient_photo_url: string | null;
  delivered_at: string | null;
  read_at: string | null;
}

export interface GroupReceiptSummary {
  message_id: string;
  aggregate_status: 'sent' | 'delivered' | 'read';
}

export interface GroupSystemEventRow {
  event_id: string;
  event_type: string;
  actor_display_name: string | null;
  subject_display_name: string | null;
  created_at: string;
}

export interface GroupTypingRow {
  display_name: string;
  expires_at: string;
}

export interface GroupMention {
  token: string;
  mention_kind: 'member' | 'everyone';
  /**
   * Test it before use: a mention of 'everyone' has no single person to point to.
   */
  user_id: string | null;
}

export interface GroupHistoryRequest {
  request_id: string;
  requester_user_id: string;
  requester_display_name: string;
  requester_photo_url: string | null;
  requested_from_at: string;
  requested_to_at: string;
  /**
   * `hasWaiting` counts only 'pending' requests, and of those only the ones made by somebody else.
   */
  status: string;
}

/** Earlier messages that this phone may send to a new member. */
export interface SourceHistoryTransfer {
  session_id: string;
  status: string;
  approved_from_at: string;
  approved_to_at: string;
  recipient_display_name: string;
}

export interface HistoryTransferClaim {
  /**
   * A list, because one recipient can have several devices, each with its own key.
   */
  recipient_device_keys: { device_key_id: string; public_encryption_key: string }[];
}

/** Earlier messages for this person. */
export interface HistoryTransfer {
  session_id: string;
  status: string;
  source_display_name: string | null;
  /**
   * This and `recipient_envelopes` can each be null, so both need a test before the messages can
   * be decrypted.
   */
  payload_ciphertext: string | null;
  recipient_envelopes: GroupKeyEnvelopeRow[] | null;
  range_from_at: string;
  range_to_at: string;
}

export interface MemberDeviceKey {
  id: string;
  user_id: string;
  public_encryption_key: string;
  algorithm?: string;
  status?: string;
}

export interface GroupSeclusion {
  session_id: string;
  title: string;
  status: string;
  /** There is something that this person hasn't seen. */
  has_news: boolean;
}

/**
 * Carries only the sender's id, so a name to show has to be looked up elsewhere.
 */
export interface SeclusionMessage {
  id: string;
  sender_user_id: string;
  encrypted_text: string;
  sent_at: string;
}
