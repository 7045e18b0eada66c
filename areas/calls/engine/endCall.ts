import { type CallRecord, isFinalCallStatus } from '@/contract/calls';
import type { CallEnd } from '../records/callsRepository';
import { currentCall, pause, stateOf } from './call';
import type { Call, CallEngine } from './callEngine.types';
import { closeCall, goodbyeOf, holdNextCall } from './closeCall';

/** Waits before each attempt, in milliseconds. Until one works, the other phone stays in the call. */
const attempts = [0, 150, 2000, 10_000, 30_000];

/**
 * The person of this phone has had enough: the phone is silent at once. Returns whether the server
 * knows of the end as well. Words say why it ended by itself.
 */
export async function endCall(engine: CallEngine, { words = '' } = {}): Promise<boolean> {
  const call = currentCall(engine);
  if (!call) return false;
  const end = endOf(call);
  remember(call, end);
  closeCall(call, {
    shown: { as: 'ended', reason: words, for: words ? 2000 : 120 },
    goodbye: goodbyeOf(call, 'user_ended'),
  });
  return settleEnd(call, end);
}

/** How the call ends when this phone ends it now. */
export function endOf(call: Call, reason?: string): CallEnd {
  const { callState } = stateOf(call);
  const by = call.role;
  if (callState === 'connected') return { status: 'ended', reason: reason ?? 'completed', by };
  if (callState === 'connecting') {
    return { status: 'ended', reason: reason ?? 'user_ended_connecting', by };
  }
  return { status: 'cancelled', reason: reason ?? 'cancelled', by };
}

/** Tells the server how the call has ended, and through it the other phone. */
export function settleEnd(call: Call, end: CallEnd): Promise<boolean> {
  const settled = writeEnd(call, end).then(async (ended) => {
    if (ended) await call.engine.server.announceEnd(ended);
    return ended !== null;
  });
  holdNextCall(call.engine, settled);
  return settled;
}

/** Null where the server never knew of the call, or can't be reached for long. */
export async function writeEnd(
  call: Call,
  end: CallEnd,
  waits = attempts,
): Promise<CallRecord | null> {
  const { server } = call.engine;
  const isStored = call.record ?? (await call.storing?.catch(() => null));
  if (!isStored) return null;
  for (const wait of waits) {
    if (wait) await pause(call.engine, wait);
    try {
      const ended = await server.terminateCall(call.id, fitting(end, call.record));
      if (ended && isFinalCallStatus(ended.status)) return ended;
    } catch (error) {
      console.warn('[LiveKitCall] terminal status publish failed:', error);
      // Somebody may have answered in the moment in which this phone hung up.
      call.record = await server.getCall(call.id).catch(() => call.record);
    }
  }
  return null;
}

/** Only a call that has been answered can be "ended", and it can't end in any other way. */
function fitting(end: CallEnd, record: CallRecord | null): CallEnd {
  const isAnswered = record?.status === 'connecting' || record?.status === 'connected';
  if (isAnswered) return { ...end, status: 'ended' };
  if (end.status !== 'ended') return end;
  return { ...end, status: end.by === 'caller' ? 'cancelled' : 'declined' };
}

/** Keeps the call in the person's own list, as it went on this phone. */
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
