import { string } from 'decoders';

import { apiPath } from './api';
import type { Fields } from './fields';
import { procedure } from './procedures';
import { flag, text } from './values';

/** The statuses of a call, in order. The last four are final. */
export const CALL_STATES = [
  'dialing',
  'ringing',
  'connecting',
  'connected',
  'cancelled',
  'declined',
  'missed',
  'ended',
] as const;

export type CallStatus = (typeof CALL_STATES)[number];
type LiveCallStatus = 'dialing' | 'ringing' | 'connecting' | 'connected';
export type FinalCallStatus = Exclude<CallStatus, LiveCallStatus>;

export const LIVE_CALL_STATES = CALL_STATES.slice(0, 4) as readonly LiveCallStatus[];

export const isFinalCallStatus = (status: CallStatus): status is FinalCallStatus =>
  !(LIVE_CALL_STATES as readonly CallStatus[]).includes(status);

/** It may also have stopped ringing, if its time is over. */
export const isUnanswered = ({ status }: Pick<CallRecord, 'status'>): boolean =>
  status === 'dialing' || status === 'ringing';

/** The side that ended a call. */
export type CallParty = 'caller' | 'receiver' | 'system';

type CallType = 'audio' | 'video';

/**
 * What a phone writes of a row of `ov_calls`, which is one call of one person by another. In a group
 * call there is one for each member, and all share a room.
 */
export interface NewCallRow {
  call_id: string;
  /** Both people have three names each, for old versions of the app. */
  caller_user_id: string;
  caller_uid: string;
  from_uid: string;
  receiver_user_id: string;
  receiver_uid: string;
  to_uid: string;
  from_name: string;
  to_name: string;
  call_type: CallType;
  is_video: boolean;
  room_name: string;
  livekit_room: string;
  status: 'dialing' | 'ringing';
  started_at: string;
  metadata: Record<string, unknown>;
}

/** A call in the app. Times are in milliseconds; unknown values are null or "". */
export interface CallRecord {
  callId: string;
  /** All members of a group call share a room. */
  roomName: string;
  callerOvUserId: string;
  calleeOvUserId: string;
  fromName: string;
  toName: string;
  callerAvatar: string;
  calleeAvatar: string;
  isVideo: boolean;
  status: CallStatus;
  createdAt: number | null;
  connectedAt: number | null;
  endedAt: number | null;
  /** When it stops ringing. */
  expiresAt: number | null;
  terminationReason: string;
  terminatedBy: CallParty | null;
  /** "" in a call between two people. */
  groupId: string;
  groupName: string;
  /** The existing call that this one joins. */
  parentCallId: string;
  /** Who invited the called person into an existing call. */
  invitedBy: string;
  isNumberHidden: boolean;
}

// The procedures return a list with the updated row, or an empty one.

/** Changes the status of a live call, but only if it is one of the expected ones. */
export const transitionCall = procedure('ov_transition_call', {
  p_call_id: 'text',
  p_expected_statuses: 'text[]',
  p_new_status: 'text',
  p_termination_reason: 'text',
  p_terminated_by: 'text',
  p_actor_uid: 'text',
}).returns<Fields[]>();

/** Ends a call. Returns an ended call unchanged, and refuses statuses that don't fit. */
export const endCallRecord = procedure('ov_terminate_call', {
  p_call_id: 'text',
  p_final_status: 'text',
  p_reason: 'text',
  p_terminated_by: 'text',
  p_actor_uid: 'text',
  p_seconds_ago: 'numeric',
  p_only_if_answered_here: 'boolean',
  p_only_if_deserted: 'boolean',
}).returns<Fields[]>();

/** Only the first phone that answers gets the call; for others the list is empty. */
export const answerCallRecord = procedure('ov_answer_call', {
  p_call_id: 'text',
  p_receiver_uid: 'uuid',
}).returns<Fields[]>();

/** Lets a member into the running call of their group. The list is empty if there is none. */
export const returnToGroupCall = procedure('ov_return_to_group_call', {
  p_group_id: 'uuid',
}).returns<Fields[]>();

/** Tells the server that this phone has stored the ended call. */
export const acknowledgeCall = procedure('ov_ack_local_call_history', {
  p_call_id: 'text',
  p_device_id: 'text',
}).returns<void>();

/** A token for the media server, for people with a call in that room. */
export const roomToken = apiPath('POST /token', {
  request: { roomName: string, participantIdentity: text, participantName: text },
  reply: { token: string },
});

/** Sends the push that makes the other person's phones ring. The server reads names from the call. */
export const announceCall = apiPath('POST /push/incoming-call', {
  request: {
    toUid: text,
    calleeOvUserId: text,
    callId: string,
    callerId: text,
    callerOvUserId: text,
    callerName: text,
    callerAvatar: text,
    fromAvatar: text,
    isVideo: flag,
  },
});

/**
 * Stops the ringing by push, where the app is closed: on the other person's phones when a call has ended,
 * or with the own id on this person's others, when one of them has answered or declined.
 */
export const announceCallEnd = apiPath('POST /push/call-ended', {
  request: { toUid: text, calleeOvUserId: text, callId: string, reason: text },
});
