import { lateText } from '@/base/alerts/userFacingError';
import { withSignal } from '@/base/async';
import { type Fields, fieldsOf } from '@/base/fields';
import {
  acknowledgeCall,
  answerCallRecord,
  type CallParty,
  type CallRecord,
  endCallRecord,
  type FinalCallStatus,
  isUnanswered,
  LIVE_CALL_STATES,
  returnToGroupCall,
  transitionCall,
} from '@/contract/calls';
import { supabase } from '@/server/client';
import { serverNow } from '@/server/clock';
import { ServerRefusal } from '@/server/requestErrors';
import { runProcedure } from '@/server/runProcedure';
import { withSecondTry } from '@/server/secondTry';
import { denormalizeCall, type NewCall, normalizeCall, occupies } from './callRecord';

/** Two people called each other at the same moment. The earlier call continues. */
export class CallGlareCollisionError extends Error {
  constructor(readonly winningCall: CallRecord) {
    super('A call between these users is already active.');
  }
}

const duplicateKey = '23505';
const ringing = ['dialing', 'ringing'];

/** In ms. While people wait for each other, a line that carries nothing counts as none. */
const patience = 6000;

const soon = <Value>(ask: (signal: AbortSignal) => PromiseLike<Value>): Promise<Value> =>
  withSignal(async (signal) => ask(signal), patience, lateText);

const calls = () => supabase.from('ov_calls');

const recordOf = (row: unknown): CallRecord | null => (row ? denormalizeCall(fieldsOf(row)) : null);

const firstOf = (rows: Fields[]) => recordOf(rows[0]);

/** Stores a new call, which then rings. Throws if the two people already have one. */
export async function createActiveCall(newCall: NewCall): Promise<CallRecord> {
  const row = normalizeCall(newCall);
  const { data, error } = await soon((signal) =>
    calls().insert(row).select('*').abortSignal(signal).single(),
  );
  if (!error) return denormalizeCall(fieldsOf(data));
  if (error.code === duplicateKey || error.message.includes('CALL_ALREADY_IN_PROGRESS')) {
    const winner = await getLiveCallForPair(row.from_uid, row.to_uid).catch(() => null);
    if (winner) throw new CallGlareCollisionError(winner);
  }
  throw new ServerRefusal(error.message, error.code);
}

export async function getActiveCall(callId: string): Promise<CallRecord | null> {
  if (!callId) return null;
  const { data, error } = await soon((signal) =>
    calls().select('*').eq('call_id', callId).abortSignal(signal).maybeSingle(),
  );
  if (error) throw error;
  return recordOf(data);
}

const isCallOf = (userId: string) => `from_uid.eq.${userId},to_uid.eq.${userId}`;

/** The call because of which the two can have no other. */
async function getLiveCallForPair(one: string, other: string): Promise<CallRecord | null> {
  const people = [one, other];
  const { data, error } = await calls()
    .select('*')
    .in('from_uid', people)
    .in('to_uid', people)
    .in('status', LIVE_CALL_STATES)
    .order('created_at');
  if (error) throw error;
  return data.map(denormalizeCall).find((one) => isUnanswered(one) || !one.invitedBy) ?? null;
}

/** Unanswered calls count only until they expire. */
const isLive = (call: CallRecord): boolean =>
  !isUnanswered(call) || (call.expiresAt ?? 0) > serverNow();

export async function getLiveCallForUser(userId: string): Promise<CallRecord | null> {
  if (!userId) return null;
  const { data, error } = await calls()
    .select('*')
    .or(isCallOf(userId))
    .in('status', LIVE_CALL_STATES)
    .order('created_at', { ascending: false })
    .limit(8);
  if (error) throw error;
  return data.map(denormalizeCall).find((one) => isLive(one) && occupies(userId, one)) ?? null;
}

/** The calls by which a person has called others into a room. */
export async function listPlacedCalls(userId: string, roomName: string): Promise<CallRecord[]> {
  const { data, error } = await calls()
    .select('*')
    .eq('from_uid', userId)
    .eq('room_name', roomName)
    .order('created_at');
  if (error) throw error;
  return data.map(denormalizeCall);
}

/** The newest call that rings for a person. */
export async function getLatestIncomingActiveCall(userId: string): Promise<CallRecord | null> {
  if (!userId) return null;
  const { data, error } = await calls()
    .select('*')
    .eq('to_uid', userId)
    .in('status', ringing)
    .gt('expires_at', new Date(serverNow()).toISOString())
    .order('created_at', { ascending: false })
    .limit(1);
  if (error) throw error;
  return recordOf(data[0]);
}

/** Ends expired incoming calls that no phone has ended. Returns the missed ones. */
export async function reconcileExpiredIncomingCalls(userId: string): Promise<CallRecord[]> {
  if (!userId) return [];
  const { data, error } = await calls()
    .select('*')
    .eq('to_uid', userId)
    .in('status', ringing)
    .lte('expires_at', new Date(serverNow()).toISOString())
    .order('created_at')
    .limit(20);
  if (error) throw error;
  const missed: CallRecord[] = [];
  for (const row of data) {
    const { callId } = denormalizeCall(row);
    // If this fails, the next run finds the call again.
    const ended = await terminateCall(callId, missedCall).catch(() => null);
    if (ended?.status === 'missed') missed.push(ended);
  }
  return missed;
}

/** A person's ended calls, newest first. */
export async function listEndedCalls(userId: string, limit: number): Promise<CallRecord[]> {
  const { data, error } = await calls()
    .select('*')
    .or(isCallOf(userId))
    .not('status', 'in', `(${LIVE_CALL_STATES})`)
    .order('created_at', { ascending: false })
    .limit(limit);
  if (error) throw error;
  return data.map(denormalizeCall);
}

const previousStatus = { ringing: 'dialing', connected: 'connecting' } as const;

/** Null if the call isn't in the status before this one. */
export const transitionActiveCall = (
  callId: string,
  status: keyof typeof previousStatus,
): Promise<CallRecord | null> =>
  runProcedure(transitionCall, {
    p_call_id: callId,
    p_expected_statuses: [previousStatus[status]],
    p_new_status: status,
    p_termination_reason: null,
    p_terminated_by: null,
    p_actor_uid: null,
  }).then(firstOf);

/** Null if the call has ended or was answered on another phone. */
export const answerActiveCall = (callId: string, userId: string): Promise<CallRecord | null> =>
  withSecondTry(() =>
    soon((signal) =>
      runProcedure(answerCallRecord, { p_call_id: callId, p_receiver_uid: userId }, { signal }),
    ),
  ).then(firstOf);

/** Null if the group has no running call. */
export const enterGroupCall = (groupId: string): Promise<CallRecord | null> =>
  runProcedure(returnToGroupCall, { p_group_id: groupId }).then(firstOf);

export interface CallEnd {
  status: FinalCallStatus;
  reason: string;
  by: CallParty;
  /** When people hung up, if the server hears of it later. */
  endedAt?: number;
  /**
   * A phone may not know whether the call was answered, whether it has answered it itself, or whether another
   * phone is still in it.
   */
  onlyIf?: 'unanswered' | 'answeredHere' | 'deserted';
}

export const cancelledCall: CallEnd = { status: 'cancelled', reason: 'cancelled', by: 'caller' };
export const missedCall: CallEnd = { status: 'missed', reason: 'no_answer', by: 'system' };

/** Returns the ended call. It may have ended differently, just before. */
export const terminateCall = (
  callId: string,
  { status, reason, by, endedAt = serverNow(), onlyIf }: CallEnd,
): Promise<CallRecord | null> => {
  const end = {
    p_call_id: callId,
    p_final_status: status,
    p_reason: reason,
    p_terminated_by: by,
    p_actor_uid: null,
    p_seconds_ago: (serverNow() - endedAt) / 1000,
    p_only_if_answered_here: onlyIf === 'answeredHere',
    p_only_if_deserted: onlyIf === 'deserted',
  };
  return soon((signal) => runProcedure(endCallRecord, end, { signal })).then(firstOf);
};

export const acknowledgeEndedCall = (callId: string, deviceId: string | null): Promise<void> =>
  runProcedure(acknowledgeCall, { p_call_id: callId, p_device_id: deviceId });
