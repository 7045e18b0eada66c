import { type CallRecord, isFinalCallStatus } from '@/contract/calls';
import type { CallEnd } from '../records/callsRepository';
import { currentCall, log, pause, stateOf } from './call';
import type { Call, CallEngine } from './callEngine.types';
import { closeCall, goodbyeOf, holdNextCall } from './closeCall';

/** The pause before each attempt, in ms. Until one succeeds, the other phone stays in the call. */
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

/** The record's final status if this phone ends the call now. */
export function endOf(call: Call, reason?: string): CallEnd {
  const { callState } = stateOf(call);
  const by = call.role;
  if (callState === 'connected') return { status: 'ended', reason: reason ?? 'completed', by };
  if (callState === 'connecting') {
    return { status: 'ended', reason: reason ?? 'user_ended_connecting', by };
  }
  return { status: 'cancelled', reason: reason ?? 'cancelled', by };
}

/** Writes the end to the server, which tells the other phone. */
export function settleEnd(call: Call, end: CallEnd): Promise<boolean> {
  const settled = writeEnd(call, end).then(async (ended) => {
    if (ended) await call.engine.server.announceEnd(ended);
    return ended !== null;
  });
  holdNextCall(call.engine, settled);
  return settled;
}

/** Null if the call was never stored, or if all attempts fail. */
export async function writeEnd(
  call: Call,
  end: CallEnd,
  delays = retryDelays,
): Promise<CallRecord | null> {
  const { server } = call.engine;
  const isStored = call.record ?? (await call.storing?.catch(() => null));
  if (!isStored) return null;
  for (const delay of delays) {
    if (delay) await pause(call.engine, delay);
    try {
      const ended = await server.terminateCall(call.id, fitting(end, call.record));
      if (ended && isFinalCallStatus(ended.status)) return ended;
    } catch (error) {
      console.warn('[LiveKitCall] terminal status publish failed:', error);
      // The call may have been answered just now, which changes how it can end.
      call.record = await server.getCall(call.id).catch(() => call.record);
    }
  }
  return null;
}

/** The server accepts "ended" only for answered calls, and nothing else for them. */
function fitting(end: CallEnd, record: CallRecord | null): CallEnd {
  const isAnswered = record?.status === 'connecting' || record?.status === 'connected';
  if (isAnswered) return { ...end, status: 'ended' };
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
