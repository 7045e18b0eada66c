import type { CallRecord } from '@/contract/calls';
import { serverNow } from '@/server/clock';
import { useAppStore } from '@/store/appStore';
import { currentCall } from '../engine/call';
import { withCallerName } from '../phone/contactNames';
import { callEngine } from '../phone/phoneEngine';
import { mayRing } from './ringingCalls';
import { returnAsBusy } from './turnAway';

/** Makes a call ring, or wait during another call. Repeating it changes nothing. */
export function showCall(record: CallRecord, me: string): void {
  const call = withCallerName(record);
  const { incomingCall, waitingIncomingCall, callBusy, setIncomingCall } = useAppStore.getState();
  const known = [incomingCall?.callId, waitingIncomingCall?.callId, currentCall(callEngine)?.id];
  if (!mayRing(call, me) || known.includes(call.callId)) return;
  if (callBusy) return letWait(call);
  // Only the newest call rings. The earlier caller hears that the line is busy.
  if (incomingCall) void returnAsBusy(incomingCall);
  setIncomingCall(call);
}

/** Follows the person's settings for call waiting. */
function letWait(call: CallRecord): void {
  const { waitingIncomingCall, callWaitingMode, callWaitingSeconds, setWaitingIncomingCall } =
    useAppStore.getState();
  if (callWaitingMode === 'always_busy') return void returnAsBusy(call);
  const deadline = Number(call.expiresAt);
  const busyAt = serverNow() + callWaitingSeconds * 1000;
  const waitingUntil =
    callWaitingMode === 'busy_after_delay' ? Math.min(deadline, busyAt) : deadline;
  if (waitingIncomingCall) void returnAsBusy(waitingIncomingCall);
  setWaitingIncomingCall({ ...call, waitingUntil });
}
