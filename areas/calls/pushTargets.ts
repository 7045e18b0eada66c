/*
 * Sends a tap on a call push to the Calls tab, announcing an incoming call first if it has an id.
 */
import { type PushTargets, pushText } from '@/server/pushFields';
import { announceCall } from './pendingCall';

const openCalls = () => '/(tabs)/calls' as const;

export const callTargets: PushTargets = {
  missed_call: openCalls,
  call_missed: openCalls,
  incoming_call(push) {
    const callId = pushText(push, 'call');
    if (callId) announceCall(callId);
    return openCalls();
  },
};
