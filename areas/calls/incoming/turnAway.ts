import type { CallRecord } from '@/contract/calls';
import { callService } from '@/platform/calls/callService';
import { useAppStore } from '@/store/appStore';
import { showMissedCall } from '../missedCall';
import { tellOfEnd } from '../phone/callServer';
import { upsertLocalCallHistory } from '../recent/recentCalls';
import { type CallEnd, missedCall, terminateCall } from '../records/callsRepository';
import { forgetCall } from './ringingCalls';

const declined: CallEnd = { status: 'declined', reason: 'declined', by: 'receiver' };
const busy: CallEnd = { status: 'missed', reason: 'busy', by: 'receiver' };
const repliedTo: CallEnd = { status: 'declined', reason: 'busy', by: 'receiver' };

/** Returns the ended call. It may have ended differently, just before. */
async function end(call: CallRecord, how: CallEnd): Promise<CallRecord | null> {
  const ended = await terminateCall(call.callId, how);
  const owner = useAppStore.getState().user?.ovUserId ?? '';
  if (ended) await Promise.all([upsertLocalCallHistory(owner, [ended]), tellOfEnd(ended)]);
  return ended;
}

/** Removes the call from the screen at once. Failures are only logged. */
function endQuietly(call: CallRecord, how: CallEnd): Promise<CallRecord | null> {
  forgetCall(call.callId);
  return end(call, how).catch((error) => {
    // The call will expire by itself.
    console.warn('[IncomingCalls] the caller was not told:', error);
    return null;
  });
}

export const declineCall = (call: CallRecord) => endQuietly(call, declined);

/** Tells the caller that the line is busy. The call is a missed one. */
export function returnAsBusy(call: CallRecord): Promise<void> {
  // Android may ring for it by itself.
  callService?.dismissIncomingCall?.(call.callId).catch(() => {});
  return missCall(call, busy);
}

export async function missCall(call: CallRecord, how = missedCall): Promise<void> {
  const ended = await endQuietly(call, how);
  // At the last moment, the caller may have hung up or another phone answered.
  if (ended?.status === 'missed') await showMissedCall({ ...ended });
}

/** Ends a call after a reply by message. Throws if the server doesn't confirm it. */
export async function endAfterReply(call: CallRecord): Promise<void> {
  const ended = await end(call, repliedTo);
  if (!ended) {
    const isWaiting = useAppStore.getState().waitingIncomingCall?.callId === call.callId;
    const name = isWaiting ? 'waiting call' : 'call';
    throw new Error(`The ${name} could not be rejected after sending the message.`);
  }
  forgetCall(call.callId);
}
