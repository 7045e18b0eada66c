import type { CallRecord } from '@/contract/calls';
import { serverNow } from '@/server/clock';
import { useAppStore } from '@/store/appStore';
import { currentCall } from '../engine/call';
import { callEngine } from '../phone/phoneEngine';
import { mayRing } from './ringingCalls';
import { returnAsBusy } from './turnAway';

/** Has a call ring, or wait where the person is in another one. Showing it again changes nothing. */
export function showCall(call: CallRecord, me: string): void {
  const { incomingCall, waitingIncomingCall, callBusy, setIncomingCall } = useAppStore.getState();
  const known = [incomingCall?.callId, waitingIncomingCall?.callId, currentCall(callEngine)?.id];
  if (!mayRing(call, me) || known.includes(call.callId)) return;
  if (callBusy) return letWait(call);
  // Only the newest rings; nobody waits for an answer that can't be given any more.
  if (incomingCall) void returnAsBusy(incomingCall);
  setIncomingCall(call);
}

/** As the person has chosen in the settings. */
function letWait(call: CallRecord): void {
  const { waitingIncomingCall, callWaitingMode, callWaitingSeconds, setWaitingIncomingCall } =
    useAppStore.getState();
  if (callWaitingMode === 'always_busy') return void returnAsBusy(call);
  const deadline = Number(call.expiresAt);
  const patience = serverNow() + callWaitingSeconds * 1000;
  const waitingUntil =
    callWaitingMode === 'busy_after_delay' ? Math.min(deadline, patience) : deadline;
  if (waitingIncomingCall) void returnAsBusy(waitingIncomingCall);
  setWaitingIncomingCall({ ...call, waitingUntil });
}
