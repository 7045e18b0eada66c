import { type CallRecord, isUnanswered } from '@/contract/calls';
import { serverNow } from '@/server/clock';
import { useAppStore } from '@/store/appStore';

const calls = () => useAppStore.getState();

/** Whether the call can ring now, on this person's phone. */
export const mayRing = (call: CallRecord, me: string): boolean =>
  isUnanswered(call) &&
  call.calleeOvUserId === me &&
  call.callerOvUserId !== '' &&
  Number(call.expiresAt) > serverNow();

/** Stops showing this call. Another one may be showing instead. */
export function forgetCall(callId: string): void {
  const { incomingCall, waitingIncomingCall, setIncomingCall, setWaitingIncomingCall } = calls();
  if (incomingCall?.callId === callId) setIncomingCall(null);
  if (waitingIncomingCall?.callId === callId) setWaitingIncomingCall(null);
}
