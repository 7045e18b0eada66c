import { type CallRecord, isFinalCallStatus, isUnanswered } from '@/contract/calls';
import { currentCall } from '../engine/call';
import type { End } from '../engine/callEngine.types';
import { writeEnd } from '../engine/endCall';
import { getActiveCall, listPlacedCalls } from '../records/callsRepository';
import { interruptedCallKey } from '../storedKeys';
import { callServer } from './callServer';
import { callEngine } from './phoneEngine';

const markInterval = 4000;
/** In a browser, another tab may be in the call, and marks it as well. */
const longestSilence = 10_000;

/** Remembers the call while it goes on, to end it if the app is killed. */
export function markCall(owner: string, callId: string): End {
  const entry = interruptedCallKey.of(owner);
  const mark = () => void entry.set({ callId, markedAt: Date.now() }).catch(() => {});
  mark();
  const timer = setInterval(mark, markInterval);
  return () => {
    clearInterval(timer);
    entry.remove().catch(() => {});
  };
}

/** Ends the call in which the app was killed: it would go on ringing, or leave the other alone. */
export async function endInterruptedCall(
  owner: string,
  isCurrent: () => boolean,
  silence = longestSilence,
): Promise<void> {
  const entry = interruptedCallKey.of(owner);
  const found = await entry.get();
  if (!found) return;
  await new Promise((resolve) => setTimeout(resolve, silence));
  const { callId, markedAt } = (await entry.get()) ?? found;
  if (!isCurrent() || markedAt !== found.markedAt || currentCall(callEngine)?.id === callId) return;
  for (const call of await callsToEnd(owner, callId)) {
    const by = call.callerOvUserId === owner ? 'caller' : 'receiver';
    const ended = await writeEnd(callEngine, call, { status: 'ended', reason: 'interrupted', by });
    if (!ended) throw new Error('The server did not end the call.');
    await callServer.announceEnd(ended);
  }
  await entry.remove();
}

/** The own one, and those by which the person called others into it. These may talk on without them. */
async function callsToEnd(owner: string, callId: string): Promise<CallRecord[]> {
  const own = await getActiveCall(callId);
  const placed = (await listPlacedCalls(owner, own?.roomName ?? callId)).filter(
    (call) => call.callId !== callId && (isUnanswered(call) || !own),
  );
  return [...(own ? [own] : []), ...placed].filter(({ status }) => !isFinalCallStatus(status));
}
