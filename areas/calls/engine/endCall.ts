import { type CallRecord, isFinalCallStatus, isUnanswered } from '@/contract/calls';
import { type CallEnd, cancelledCall } from '../records/callsRepository';
import { currentCall, isHost, log, pause, stateOf } from './call';
import type { Call, CallEngine } from './callEngine.types';
import { closeCall, goodbyeOf, holdNextCall } from './closeCall';

/** The pause before each attempt, in ms. Until one succeeds, the other phones stay in the call. */
const retryDelays = [0, 150, 2000, 10_000, 30_000];

/**
 * Ends the current call: first on this phone, then on the server. Returns whether the server has
 * confirmed it. A message says why the call ended by itself.
 */
export async function endCall(engine: CallEngine, { message = '' } = {}): Promise<boolean> {
  const call = currentCall(engine);
  if (!call) return false;
  const end = endOf(call);
  log(call, message ? 'end_call_timeout' : 'end_call_pressed');
  remember(call, end);
  closeCall(call, {
    shown: { as: 'ended', reason: message, for: message ? 2000 : 120 },
    goodbye: goodbyeOf(call, 'user_ended'),
  });
  return settleEnd(call, end);
}

/** How the call ends if this person leaves now. */
export function endOf(call: Call, reason?: string): CallEnd {
  const { callState } = stateOf(call);
  const by = call.role;
  if (isHost(call)) return { status: 'ended', reason: reason ?? 'group_call_ended', by };
  if (callState === 'connected') return { status: 'ended', reason: reason ?? 'completed', by };
  if (callState === 'connecting') {
    return { status: 'ended', reason: reason ?? 'user_ended_connecting', by };
  }
  return { status: 'cancelled', reason: reason ?? 'cancelled', by };
}

/** Writes the end to the server, which tells the other phones. */
export function settleEnd(call: Call, end: CallEnd): Promise<boolean> {
  const settled = writeEnds(call, end).then(async (ended) => {
    await Promise.all(ended.map(call.engine.server.announceEnd));
    return ended.length > 0;
  });
  holdNextCall(call.engine, settled);
  return settled;
}

/**
 * Ends this person's own call, and the calls of others that end with it: for the host of a group, all
 * of them; for everyone else, those that still ring. Returns nothing if the own one can't be ended.
 */
export async function writeEnds(
  call: Call,
  end: CallEnd,
  delays = retryDelays,
): Promise<CallRecord[]> {
  const { engine, placed } = call;
  const own = call.record ?? (await call.storing?.catch(() => null));
  const live = [...placed.values()].filter(({ status }) => !isFinalCallStatus(status));
  const others = isHost(call)
    ? live.map((record) => writeEnd(engine, record, end, delays))
    : // Only once: if somebody has just answered, they stay with the others.
      live.filter(isUnanswered).map((record) => writeEnd(engine, record, cancelledCall, [0]));
  const ended = await Promise.all([
    ...(own ? [writeEnd(engine, own, end, delays)] : []),
    ...others,
  ]);
  return own && !ended[0] ? [] : ended.filter((record) => record !== null);
}

/** Null if all attempts fail. */
export async function writeEnd(
  engine: CallEngine,
  stored: CallRecord,
  end: CallEnd,
  delays = retryDelays,
): Promise<CallRecord | null> {
  const { server } = engine;
  let record = stored;
  for (const delay of delays) {
    if (delay) await pause(engine, delay);
    try {
      const ended = await server.terminateCall(record.callId, fitting(end, record));
      if (ended && isFinalCallStatus(ended.status)) return ended;
    } catch (error) {
      console.warn('[LiveKitCall] terminal status publish failed:', error);
      // The call may have been answered just now, which changes how it can end.
      record = (await server.getCall(record.callId).catch(() => null)) ?? record;
    }
  }
  return null;
}

/** The server accepts "ended" only for answered calls, and nothing else for them. */
function fitting(end: CallEnd, record: CallRecord): CallEnd {
  if (!isUnanswered(record)) return { ...end, status: 'ended' };
  if (end.status !== 'ended') return end;
  return { ...end, status: end.by === 'caller' ? 'cancelled' : 'declined' };
}

/** Adds the call to the recent calls, without waiting for the server. */
export function remember({ engine, record }: Call, { status, reason, by }: CallEnd): void {
  if (!record) return;
  const { connectedAt } = engine.store.getState();
  engine.remember({
    ...record,
    status,
    terminationReason: reason,
    terminatedBy: by,
    connectedAt,
    endedAt: engine.clock.now(),
  });
}
