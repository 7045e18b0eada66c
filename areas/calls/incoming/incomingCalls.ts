import { singleFlight } from '@/base/async';
import { type CallRecord, isUnanswered } from '@/contract/calls';
import { inbox } from '@/navigation/inbox';
import { repeatInForeground } from '@/platform/app/repeatInForeground';
import { callService, onPendingCallAction } from '@/platform/calls/callService';
import { useAppStore } from '@/store/appStore';
import type { End } from '../engine/callEngine.types';
import { showMissedCall } from '../missedCall';
import { watchCalls } from '../phone/callServer';
import {
  getActiveCall,
  getLatestIncomingActiveCall,
  reconcileExpiredIncomingCalls,
} from '../records/callsRepository';
import { handlePendingChoice } from './pendingChoice';
import { forgetCall } from './ringingCalls';
import { showCall } from './showCall';

const pollInterval = 1000;

const warn = (error: unknown) =>
  console.warn('[IncomingCalls] calls could not be looked up:', error);

/** Makes incoming calls ring on this phone. Returns the function that stops this. */
export function followIncomingCalls(me: string): End {
  function takeRecord(call: CallRecord): void {
    // Answered on another phone, or ended by the caller.
    if (!isUnanswered(call)) forgetCall(call.callId);
    else showCall(call, me);
  }

  /** Finds what has changed while the phone was offline or asleep. */
  const catchUp = singleFlight(async () => {
    const { incomingCall, waitingIncomingCall } = useAppStore.getState();
    for (const shown of [incomingCall, waitingIncomingCall]) {
      const call = shown && (await getActiveCall(shown.callId));
      if (call) takeRecord(call);
    }
    for (const missed of await reconcileExpiredIncomingCalls(me)) {
      await showMissedCall({ ...missed });
    }
    const latest = await getLatestIncomingActiveCall(me);
    if (latest) showCall(latest, me);
  });

  const followChoice = () => void handlePendingChoice().catch(warn);

  const ends = [
    watchCalls(`to_uid=eq.${me}`, takeRecord, () => void catchUp().catch(warn)),
    repeatInForeground(() => void catchUp().catch(warn)),
    inbox.onChange(() => {
      if (inbox.look('pendingCallId')) followChoice();
    }),
    onPendingCallAction(followChoice),
  ];
  // Without a connection, a choice waits for the next try.
  if (callService?.peekPendingCallAction) {
    ends.push(repeatInForeground(followChoice, pollInterval));
  }
  catchUp().catch(warn);
  followChoice();
  return () => {
    for (const end of ends) end();
  };
}
