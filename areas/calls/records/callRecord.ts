import { type Fields, fieldsOf, firstOf, firstText, timeOf } from '@/base/fields';
import {
  CALL_STATES,
  type CallParty,
  type CallRecord,
  type CallStatus,
  isUnanswered,
  type NewCallRow,
} from '@/contract/calls';

export interface NewCall {
  callId: string;
  /** The room of an existing call that this one joins. */
  roomName?: string;
  caller: CallPerson;
  callee: CallPerson;
  isVideo: boolean;
  /** The details of a group call or an invitation. */
  metadata?: Fields;
}

/** A person who calls or is called, or a group. */
export interface CallPerson {
  /** For a group, its conversation's id. */
  ovUserId: string;
  name?: string;
  avatar?: string;
  phone?: string;
  isGroup?: boolean;
}

export function normalizeCall({ callId, roomName = callId, ...call }: NewCall): NewCallRow {
  const { caller, callee, isVideo, metadata } = call;
  return {
    call_id: callId,
    caller_user_id: caller.ovUserId,
    caller_uid: caller.ovUserId,
    from_uid: caller.ovUserId,
    receiver_user_id: callee.ovUserId,
    receiver_uid: callee.ovUserId,
    to_uid: callee.ovUserId,
    from_name: caller.name ?? '',
    to_name: callee.name ?? '',
    call_type: isVideo ? 'video' : 'audio',
    is_video: isVideo,
    room_name: roomName,
    livekit_room: roomName,
    status: 'dialing',
    started_at: new Date().toISOString(),
    metadata: { ...metadata, fromAvatar: caller.avatar ?? '', toAvatar: callee.avatar ?? '' },
  };
}

/** Old versions of the app used more names for ended calls. */
const statusOf = (value: unknown): CallStatus =>
  value ? (CALL_STATES.find((status) => status === value) ?? 'ended') : 'ringing';

const timeOrNull = (value: unknown): number | null => timeOf(value) || null;

/** Reads a database row or a stored call, also from old versions of the app. */
export function denormalizeCall(row: Fields): CallRecord {
  const columns = Object.entries(row).filter(([, value]) => value !== null && value !== '');
  // Metadata fills in for empty columns.
  const fields = { ...fieldsOf(row.metadata), ...Object.fromEntries(columns) };
  const text = (...names: string[]) => firstText(fields, ...names);
  const time = (...names: string[]) => timeOrNull(firstOf(fields, ...names));
  const callId = text('call_id', 'callId', 'firestore_doc_id', 'id');
  return {
    callId,
    roomName: text('room_name', 'livekit_room', 'roomName') || callId,
    callerOvUserId: text('caller_user_id', 'callerOvUserId', 'from_uid', 'caller_uid', 'fromUid'),
    calleeOvUserId: text(
      'receiver_user_id',
      'callee_user_id',
      'calleeOvUserId',
      'to_uid',
      'receiver_uid',
      'toUid',
    ),
    fromName: text('from_name', 'fromName'),
    toName: text('to_name', 'toName'),
    callerAvatar: text('fromAvatar', 'callerAvatar'),
    calleeAvatar: text('toAvatar', 'calleeAvatar'),
    isVideo:
      [fields.is_video, fields.isVideo].includes(true) ||
      text('call_type', 'callType', 'type') === 'video',
    status: statusOf(fields.status),
    createdAt: time('created_at', 'createdAt', 'started_at', 'startedAt'),
    connectedAt: time('connected_at', 'connectedAt'),
    endedAt: time('ended_at', 'endedAt'),
    expiresAt: time('expires_at', 'expiresAt'),
    terminationReason: text('termination_reason', 'terminationReason', 'outcome').toLowerCase(),
    terminatedBy: (text('terminated_by', 'terminatedBy') || null) as CallParty | null,
    groupId: text('group_id', 'groupId'),
    groupName: text('group_name', 'groupName'),
    parentCallId: text('parent_call_id', 'parentCallId'),
    invitedBy: text('invited_by', 'invitedBy'),
    isNumberHidden:
      [fields.isNumberHidden, fields.rora, fields.roRa].includes(true) ||
      text('number_visibility', 'numberVisibility') === 'inviter_only',
  };
}

/** The person or the group that a called phone shows. */
export const callerOf = ({ groupId, groupName, ...call }: CallRecord): CallPerson =>
  groupId
    ? { ovUserId: groupId, name: groupName, isGroup: true }
    : { ovUserId: call.callerOvUserId, name: call.fromName, avatar: call.callerAvatar };

export const peerOf = (owner: string, { callerOvUserId, calleeOvUserId }: CallRecord): string =>
  callerOvUserId === owner ? calleeOvUserId : callerOvUserId;

/**
 * Whether a live call keeps the person busy. Who calls others into a room may leave before them: their
 * calls go on.
 */
export const occupies = (userId: string, call: CallRecord): boolean =>
  isUnanswered(call) || call.calleeOvUserId === userId || (!call.groupId && !call.invitedBy);

/** The duration of the conversation. */
export const secondsOf = ({ connectedAt, endedAt }: CallRecord): number =>
  connectedAt && endedAt ? Math.max(0, Math.round((endedAt - connectedAt) / 1000)) : 0;
