import { singleFlight } from '@/base/async';
import type { CallRecord } from '@/contract/calls';
import { inbox } from '@/navigation/inbox';
import { repeatInForeground } from '@/platform/app/repeatInForeground';
import { callService } from '@/platform/calls/callService';
import { useAppStore } from '@/store/appStore';
import type { End } from '../engine/callEngine.types';
import { showMissedCall } from '../missedCall';
import { watchCalls } from '../phone/callServer';
import {
  getActiveCall,
  getLatestIncomingActiveCall,
  reconcileExpiredIncomingCalls,
} from '../records/callsRepository';
import { followPendingChoice } from './pendingChoice';
import { forgetCall, isUnanswered } from './ringingCalls';
import { showCall } from './showCall';

const lookEvery = 1000;

const warn = (error: unknown) =>
  console.warn('[IncomingCalls] calls could not be looked up:', error);

/** Has the calls for a person ring on this phone. Returns the function that ends it. */
export function followIncomingCalls(me: string): End {
  function takeRecord(call: CallRecord): void {
    // Answered on another phone, or given up.
    if (!isUnanswered(call)) forgetCall(call.callId);
    else showCall(call, me);
  }

  /** Nobody tells a phone what it has missed while it was away. */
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

  const lookForChoice = singleFlight(() => followPendingChoice(me));
  const followChoice = () => void lookForChoice().catch(warn);

  const ends = [
    watchCalls(`to_uid=eq.${me}`, takeRecord, () => void catchUp().catch(warn)),
    repeatInForeground(() => void catchUp().catch(warn)),
    inbox.onChange(() => {
      if (inbox.look('pendingCallId')) followChoice();
    }),
  ];
  // Nothing tells the script what was chosen on the phone's own ringing screen.
  if (callService) ends.push(repeatInForeground(followChoice, lookEvery));
  catchUp().catch(warn);
  followChoice();
  return () => {
    for (const end of ends) end();
  };
}
