import { apiPath } from './api';
import type { Fields } from './fields';
import { procedure } from './procedures';

/** How a call can stand, in the order in which it moves on. The last four are final. */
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
export type LiveCallStatus = 'dialing' | 'ringing' | 'connecting' | 'connected';
export type FinalCallStatus = Exclude<CallStatus, LiveCallStatus>;

export const LIVE_CALL_STATES = CALL_STATES.slice(0, 4) as readonly LiveCallStatus[];

export const isFinalCallStatus = (status: CallStatus): status is FinalCallStatus =>
  !(LIVE_CALL_STATES as readonly CallStatus[]).includes(status);

/** Who ended a call. */
export type CallParty = 'caller' | 'receiver' | 'system';

export type CallType = 'audio' | 'video';

/**
 * What a phone writes of a row of `ov_calls`, which is one call of one person by another. In a group
 * call there is one for each member, and all share a room.
 */
export interface NewCallRow {
  call_id: string;
  /** Old versions of the app look for both people under these three names each. */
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

/** A call as the app knows it. Times are in milliseconds; what isn't known is null or "". */
export interface CallRecord {
  callId: string;
  /** In a group call, that of all its members. */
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
  /** Until then it may ring. */
  expiresAt: number | null;
  terminationReason: string;
  terminatedBy: CallParty | null;
  /** "" in a call between two people. */
  groupId: string;
  groupName: string;
  /** The call that this one joins. */
  parentCallId: string;
  /** Who has asked the called person into a call, and whether the others may see his number. */
  invitedBy: string;
  isNumberHidden: boolean;
}

// Each procedure returns the call's row as it is afterwards, in a list of one or none.

/** Moves a live call on. Returns none if its status isn't one of the expected ones. */
export const transitionCall = procedure('ov_transition_call', {
  p_call_id: 'text',
  p_expected_statuses: 'text[]',
  p_new_status: 'text',
  p_termination_reason: 'text',
  p_terminated_by: 'text',
  p_actor_uid: 'text',
}).returns<Fields[]>();

/** Ends a call. One that has ended stays as it is; a status that can't follow is refused. */
export const endCallRecord = procedure('ov_terminate_call', {
  p_call_id: 'text',
  p_final_status: 'text',
  p_reason: 'text',
  p_terminated_by: 'text',
  p_actor_uid: 'text',
}).returns<Fields[]>();

/** The first phone that answers gets the call. Returns none to the others. */
export const answerCallRecord = procedure('ov_answer_call', {
  p_call_id: 'text',
  p_receiver_uid: 'uuid',
}).returns<Fields[]>();

/** Says that this phone has the ended call in its own list. */
export const acknowledgeCall = procedure('ov_ack_local_call_history', {
  p_call_id: 'text',
  p_device_id: 'text',
}).returns<void>();

/** A token for a room of the media server, for people who have a call there. */
export const roomToken = apiPath<
  { roomName: string; participantIdentity: string; participantName: string },
  { token: string }
>('POST', '/token');

/** Rings on the called person's phones. The server takes both people from the call itself. */
export const announceCall = apiPath<{
  toUid: string;
  calleeOvUserId: string;
  callId: string;
  callerId: string;
  callerOvUserId: string;
  callerName: string;
  callerAvatar: string;
  fromAvatar: string;
  isVideo: boolean;
}>('POST', '/push/incoming-call');

/** For the other person's phones, which may not be following the call. */
export const announceCallEnd = apiPath<{
  toUid: string;
  calleeOvUserId: string;
  callId: string;
  reason: string;
}>('POST', '/push/call-ended');
