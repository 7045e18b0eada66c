import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { inbox } from '@/navigation/inbox';
import type { End } from './engine/callEngine.types';
import { startCall } from './engine/startCall';
import { callEngine } from './phone/phoneEngine';

async function callPerson(): Promise<void> {
  const wanted = inbox.take('pendingOutgoingCall');
  if (!wanted) return;
  const { isVideo, ...contact } = wanted;
  try {
    await startCall(callEngine, { contact, isVideo });
  } catch (error) {
    const message = error instanceof Error ? error.message : '';
    brovikAlertAlert('Call failed', message || 'Unable to start the Orvanta call.');
  }
}

/** Handles requests in the inbox to call somebody. Returns the function that stops this. */
export const followCallRequests = (): End => inbox.onChange(() => void callPerson());
