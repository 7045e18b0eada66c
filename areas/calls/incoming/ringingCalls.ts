import type { CallRecord } from '@/contract/calls';
import { serverNow } from '@/server/clock';
import { useAppStore } from '@/store/appStore';

const calls = () => useAppStore.getState();

export const isUnanswered = ({ status }: CallRecord): boolean =>
  status === 'dialing' || status === 'ringing';

/** Whether a call may ring on the phone of this person now. */
export const mayRing = (call: CallRecord, me: string): boolean =>
  isUnanswered(call) &&
  call.calleeOvUserId === me &&
  call.callerOvUserId !== '' &&
  Number(call.expiresAt) > serverNow();

/** The call neither rings nor waits any more; another one may. */
export function forgetCall(callId: string): void {
  const { incomingCall, waitingIncomingCall, setIncomingCall, setWaitingIncomingCall } = calls();
  if (incomingCall?.callId === callId) setIncomingCall(null);
  if (waitingIncomingCall?.callId === callId) setWaitingIncomingCall(null);
}
