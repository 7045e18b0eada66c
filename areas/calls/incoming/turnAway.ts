import type { CallRecord } from '@/contract/calls';
import { useAppStore } from '@/store/appStore';
import { showMissedCall } from '../missedCall';
import { upsertLocalCallHistory } from '../recent/recentCalls';
import { type CallEnd, missedCall, terminateCall } from '../records/callsRepository';
import { forgetCall } from './ringingCalls';

const declined: CallEnd = { status: 'declined', reason: 'declined', by: 'receiver' };
const busy: CallEnd = { status: 'missed', reason: 'busy', by: 'receiver' };
const answeredInWriting: CallEnd = { status: 'declined', reason: 'busy', by: 'receiver' };

/** Returns the call as it has ended, which may have been in another way. */
async function end(call: CallRecord, how: CallEnd): Promise<CallRecord | null> {
  const ended = await terminateCall(call.callId, how);
  const owner = useAppStore.getState().user?.ovUserId ?? '';
  if (ended) await upsertLocalCallHistory(owner, [ended]);
  return ended;
}

/** The call is gone from this phone at once; the caller hears of it as soon as that can be. */
function endQuietly(call: CallRecord, how: CallEnd): Promise<CallRecord | null> {
  forgetCall(call.callId);
  return end(call, how).catch((error) => {
    // It stops ringing by itself when its time is over.
    console.warn('[IncomingCalls] the caller was not told:', error);
    return null;
  });
}

export const declineCall = (call: CallRecord) => endQuietly(call, declined);

/** The person is in another call, which has been going on for long enough. */
export const returnAsBusy = (call: CallRecord) => endQuietly(call, busy);

export async function missCall(call: CallRecord): Promise<void> {
  const ended = await endQuietly(call, missedCall);
  // The caller may have hung up, or another phone answered, in the last moment.
  if (ended?.status === 'missed') await showMissedCall({ ...ended });
}

/** After a message instead of an answer. Until the server has agreed, the call rings on. */
export async function endAfterReply(call: CallRecord): Promise<void> {
  const ended = await end(call, answeredInWriting);
  if (!ended) throw new Error('The call could not be rejected after sending the message.');
  forgetCall(call.callId);
}
