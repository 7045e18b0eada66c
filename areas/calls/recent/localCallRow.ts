import { type Fields, fieldsOf, firstOf } from '@/base/fields';
import type { CallRecord } from '@/contract/calls';
import { denormalizeCall, peerOf, secondsOf } from '../records/callRecord';

/**
 * A recent call as phones store it, and as exports and backups hold it. Most values have two names,
 * as readers rely on either.
 */
export type LocalCallRow = Fields;

const unanswered = ['missed', 'no_answer', 'expired'];

const isoOrNull = (time: number | null) => (time ? new Date(time).toISOString() : null);

export function localCallRow(owner: string, call: CallRecord): LocalCallRow {
  const { callId, callerOvUserId: caller, calleeOvUserId: callee, fromName, toName } = call;
  const peer = peerOf(owner, call);
  const type = call.isVideo ? 'video' : 'audio';
  const reason = call.terminationReason || null;
  const status = reason && unanswered.includes(reason) ? 'missed' : call.status;
  const [startedAt, endedAt] = [isoOrNull(call.createdAt), isoOrNull(call.endedAt)];
  const connectedAt = isoOrNull(call.connectedAt);
  const seconds = secondsOf(call);
  return {
    ...call,
    ...{ id: callId, call_id: callId, user_uid: owner, userUid: owner },
    ...{ from_uid: caller, fromUid: caller, to_uid: callee, toUid: callee },
    ...{ peer_uid: peer, peerUid: peer, from_name: fromName, to_name: toName },
    ...{ room_name: call.roomName, direction: caller === owner ? 'outgoing' : 'incoming' },
    ...{ type, call_type: type, callType: type },
    ...{ termination_reason: reason, terminationReason: reason },
    ...{ status, missed: status === 'missed', duration: seconds, duration_seconds: seconds },
    ...{ started_at: startedAt, startedAt, ended_at: endedAt, endedAt },
    ...{ created_at: startedAt, createdAt: startedAt, connected_at: connectedAt, connectedAt },
    expiresAt: isoOrNull(call.expiresAt),
    source: 'local',
    metadata: { localAuthority: true },
  };
}

/** Other versions of the app store the duration instead of when people began to talk. */
export function readLocalCall(stored: unknown): CallRecord {
  const call = denormalizeCall(fieldsOf(stored));
  const seconds = Number(firstOf(fieldsOf(stored), 'duration_seconds', 'duration')) || 0;
  if (call.connectedAt || !call.endedAt || seconds <= 0) return call;
  return { ...call, connectedAt: call.endedAt - seconds * 1000 };
}
