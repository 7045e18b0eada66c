import { router } from 'expo-router';

import { readActionLink } from '@/navigation/linkScheme';
import { announceCall, isActionAllowed } from './pendingCall';

/** Shows the call, with the action chosen on the phone's ringing screen. */
export async function handleIncomingCallLink(link: string): Promise<void> {
  const read = readActionLink(link, 'incoming-call');
  const callId = read?.('callId');
  if (!read || !callId) return;
  const action = read('action');
  announceCall(callId, (await isActionAllowed(callId, action)) ? action : '');
  router.push('/(tabs)/calls');
}
