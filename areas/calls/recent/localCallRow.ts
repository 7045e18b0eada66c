import { type Fields, fieldsOf, firstOf } from '@/base/fields';
import type { CallRecord } from '@/contract/calls';
import { denormalizeCall, peerOf, secondsOf } from '../records/callRecord';

/**
 * A recent call as phones store it, and as exports and backups hold it. Most values have two names,
 * as readers rely on either. What other versions of the app have added stays.
 */
export type LocalCallRow = Fields;

/** The `source` of what comes from the server's table. */
export const serverSource = 'ov_calls';

const unanswered = ['missed', 'no_answer', 'expired'];

const isoOrNull = (time: number | null) => (time ? new Date(time).toISOString() : null);

/** The row of a call, or of another version's row. */
export function localCallRow(owner: string, given: Fields): LocalCallRow {
  const call = readLocalCall(given);
  const metadata = fieldsOf(given.metadata);
  const { callId, callerOvUserId: caller, calleeOvUserId: callee, fromName, toName } = call;
  const peer = peerOf(owner, call);
  const type = call.isVideo ? 'video' : 'audio';
  const reason = call.terminationReason || null;
  const status = reason && unanswered.includes(reason) ? 'missed' : call.status;
  const [startedAt, endedAt] = [isoOrNull(call.createdAt), isoOrNull(call.endedAt)];
  const connectedAt = isoOrNull(call.connectedAt);
  const seconds = secondsOf(call);
  return {
    ...given,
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
    metadata: {
      ...metadata,
      localAuthority: true,
      reconciledFrom: given.source === serverSource ? serverSource : metadata.reconciledFrom,
      updatedAt: metadata.updatedAt ?? Date.now(),
    },
  };
}

/** Other versions of the app store the duration instead of when people began to talk. */
export function readLocalCall(stored: unknown): CallRecord {
  const call = denormalizeCall({ status: 'ended', ...fieldsOf(stored) });
  const seconds = Number(firstOf(fieldsOf(stored), 'duration_seconds', 'duration')) || 0;
  if (call.connectedAt || !call.endedAt || seconds <= 0) return call;
  return { ...call, connectedAt: call.endedAt - seconds * 1000 };
}
