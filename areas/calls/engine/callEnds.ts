import { type CallRecord, isFinalCallStatus, isUnanswered } from '@/contract/calls';
import { type CallEnd, cancelledCall } from '../records/callsRepository';
import { currentCall, isHost, pause, repeatedly, stateOf } from './call';
import type { Call, CallEngine, KeptEnd } from './callEngine.types';

/** The pauses before the attempts, in ms. Later ones are made by `settleKeptEnds`. */
const attempts = [0, 150];
const markInterval = 4000;
/** A request that places a call may arrive after the one that ends it, but not later than this. */
const longestWay = 60_000;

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

/** Whoever has answered stays with the others. */
const takenBack: CallEnd = { ...cancelledCall, onlyIf: 'unanswered' };

/**
 * What ends on the server with this call: the person's own record, if `end` says how, and for the host of a
 * group those of all members. Everybody else takes back what still rings for them.
 */
export function endsOf(call: Call, end?: CallEnd): KeptEnd[] {
  const endedAt = call.engine.clock.now();
  const ends: KeptEnd[] = [];
  const add = (record: CallRecord, how: CallEnd) => {
    if (isFinalCallStatus(record.status)) return;
    ends.push({ ...fitting(how, record), callId: record.callId, endedAt });
  };
  if (call.record && end) add(call.record, end);
  for (const record of call.placed.values()) {
    if (end && isHost(call)) add(record, end);
    else if (isUnanswered(record)) add(record, takenBack);
  }
  return ends;
}

/** The server accepts "ended" only for answered calls, and nothing else for them. */
function fitting(end: CallEnd, record: CallRecord): CallEnd {
  if (end.onlyIf === 'answeredHere') return end;
  if (!isUnanswered(record)) return { ...end, status: 'ended' };
  if (end.status !== 'ended') return end;
  return { ...end, status: end.by === 'caller' ? 'cancelled' : 'declined' };
}

/** Adds what ends to the recent calls, without waiting for the server. */
export function remember(call: Call, ends: KeptEnd[]): void {
  const { engine, record: own, placed } = call;
  const { connectedAt } = stateOf(call);
  for (const { callId, status, reason, by, endedAt, onlyIf } of ends) {
    const record = own?.callId === callId ? { ...own, connectedAt } : placed.get(callId);
    if (!record || onlyIf === 'answeredHere') continue;
    engine.remember({
      ...record,
      status,
      terminationReason: reason,
      terminatedBy: by,
      endedAt,
    });
  }
}

/** From now on the call also ends if the app is killed: at its next start. */
export function prepareForLoss(call: Call): void {
  const keep = () => void call.engine.keptEnds.set(call.id, endsOf(call, endOf(call, INTERRUPTED)));
  keep();
  repeatedly(call, markInterval, keep);
}

/** The reason of an end that counts only if the app was killed. */
export const INTERRUPTED = 'interrupted';

/**
 * Ends calls on the server, which tells the other phones. What it doesn't confirm is kept under the call's id.
 * Returns whether it has confirmed everything.
 */
export async function settle(
  engine: CallEngine,
  callId: string,
  ends: KeptEnd[],
): Promise<boolean> {
  void engine.keptEnds.set(callId, ends);
  let open = ends;
  for (const delay of attempts) {
    if (!open.length) break;
    if (delay) await pause(engine, delay);
    const areSettled = await Promise.all(
      open.map((end) =>
        write(engine, end).catch((error) => {
          console.warn('[LiveKitCall] terminal status publish failed:', error);
          return false;
        }),
      ),
    );
    open = open.filter((_, index) => !areSettled[index]);
  }
  void engine.keptEnds.set(callId, open);
  return open.length === 0;
}

/** Tries again to end what earlier calls have left open, also before a restart of the app. */
export async function settleKeptEnds(engine: CallEngine): Promise<void> {
  const kept = await engine.keptEnds.all();
  const current = currentCall(engine)?.id;
  await Promise.all(
    kept
      .filter(({ callId }) => callId !== current)
      .map(({ callId, ends }) => settle(engine, callId, ends)),
  );
}

/** Returns whether the call is over, or isn't this person's to end. */
async function write({ server, clock }: CallEngine, end: KeptEnd): Promise<boolean> {
  const { callId, endedAt } = end;
  let record = await server.terminateCall(callId, end).catch(() => null);
  if (!record) {
    // It may have been answered just now, which changes how it can end.
    record = await server.getCall(callId);
    if (!record) return clock.now() - endedAt > longestWay;
    if (end.onlyIf === 'unanswered' && !isUnanswered(record)) return true;
    record = await server.terminateCall(callId, { ...fitting(end, record), endedAt });
  }
  // Answered on another phone of this person, or perhaps still to be answered by this one.
  if (!record || !isFinalCallStatus(record.status)) return !!record && !isUnanswered(record);
  await server.announceEnd(record);
  return true;
}
