import { type CallRecord, isFinalCallStatus, isUnanswered } from '@/contract/calls';
import type { CallPerson } from '../records/callRecord';
import { type CallEnd, CallGlareCollisionError } from '../records/callsRepository';
import { log } from './call';
import { settleKeptEnds } from './callEnds';
import type { Call } from './callEngine.types';

export const IN_PROGRESS =
  'Call already in progress. End your current call before starting another one.';
const STILL_CLOSING = 'Previous call state is still closing. Please try again.';

const maxLeftovers = 12;
const recentlyOfflineTime = 30_000;

/**
 * Ends what would make the server refuse a new call: what has ended on this phone, and calls in which the person
 * had a phone that is lost. Throws if they are in a call on another one.
 */
export async function requireFree(call: Call): Promise<void> {
  const { me, engine } = call;
  const { server } = engine;
  await settleKeptEnds(engine);
  for (let ended = 0; ; ended++) {
    const leftover = await server.getLiveCall(me.ovUserId).catch((error) => {
      console.warn('[LiveKitCall] active-call preflight failed:', error);
      return null;
    });
    if (!leftover || call.isOver) return;
    if (ended === maxLeftovers) throw new Error(STILL_CLOSING);
    if (isFrom(call.contact, leftover)) throw new CallGlareCollisionError(leftover);
    const end = leftoverEnd(leftover, me.ovUserId);
    if (!end) throw new Error(IN_PROGRESS);
    log(call, 'stale_call_reconciled', { staleCall: leftover.callId, ...end });
    const left = await server.terminateCall(leftover.callId, end).catch((error) => {
      console.warn('[LiveKitCall] stale authoritative call reconciliation failed:', error);
      throw new Error(STILL_CLOSING);
    });
    if (left && !isFinalCallStatus(left.status)) throw new Error(IN_PROGRESS);
    if (left) void server.announceEnd(left);
  }
}

/** The contact is calling this phone at the same moment. */
const isFrom = ({ ovUserId }: CallPerson, call: CallRecord): boolean =>
  isUnanswered(call) && call.callerOvUserId === ovUserId;

/** How to end a leftover call. Null if it may still be answered elsewhere. */
function leftoverEnd(call: CallRecord, me: string): CallEnd | null {
  const reason = 'stale_recovery';
  if (!isUnanswered(call)) return { status: 'ended', reason, by: 'system', onlyIf: 'deserted' };
  // It rings on this phone, but the person prefers to call somebody else.
  const ringsHere = call.status === 'ringing' && call.calleeOvUserId === me;
  return ringsHere ? { status: 'declined', reason, by: 'receiver' } : null;
}

/** Throws if the contact went offline a moment ago: nobody would hear the call. */
export async function requireReachable({ engine, contact }: Call): Promise<void> {
  const presence = await engine.server.getPresence(contact.ovUserId).catch(() => null);
  if (presence?.status.toLowerCase() !== 'offline') return;
  const seenAt = Date.parse(presence.last_seen_at ?? presence.updated_at ?? '');
  if (engine.clock.now() - seenAt > recentlyOfflineTime || Number.isNaN(seenAt)) return;
  throw new Error(`${contact.name || 'This user'} is currently offline.`);
}
