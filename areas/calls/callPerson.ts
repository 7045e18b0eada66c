import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { inbox } from '@/navigation/inbox';
import type { End } from './engine/callEngine.types';
import { startCall } from './engine/startCall';
import { callEngine } from './phone/phoneEngine';
import type { CallPerson } from './records/callRecord';

/** Calls somebody. Refusals and failures show as an alert. */
export async function callPerson(
  contact: CallPerson,
  isVideo: boolean,
  failureTitle = 'Call unavailable',
): Promise<void> {
  try {
    await startCall(callEngine, { contact, isVideo });
  } catch (error) {
    const message = error instanceof Error ? error.message : '';
    brovikAlertAlert(failureTitle, message || 'Unable to start the Orvanta call.');
  }
}

/** Handles requests in the inbox to call somebody. Returns the function that stops this. */
export const followCallRequests = (): End =>
  inbox.onChange(() => {
    const wanted = inbox.take('pendingOutgoingCall');
    if (!wanted) return;
    const { isVideo, ...contact } = wanted;
    void callPerson(contact, isVideo, 'Call failed');
  });
