import { type PushTargets, pushText } from '@/server/pushFields';
import { announceCall } from './pendingCall';

export const callTargets: PushTargets = {
  incoming_call(push) {
    const callId = pushText(push, 'call');
    if (callId) announceCall(callId);
    return '/(tabs)/calls';
  },
};
