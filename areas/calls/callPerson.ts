import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { failureOf } from '@/base/failure';
import { inbox } from '@/navigation/inbox';
import type { End } from './engine/callEngine.types';
import { startCall } from './engine/startCall';
import { startGroupCall } from './groupCalls/startGroupCall';
import { callEngine } from './phone/phoneEngine';
import type { CallPerson } from './records/callRecord';

/** Calls a person or a group. Refusals and failures show as an alert. */
export async function callPerson(
  contact: CallPerson,
  isVideo: boolean,
  failureTitle = 'Call unavailable',
): Promise<void> {
  try {
    if (contact.isGroup) await startGroupCall(callEngine, { group: contact, isVideo });
    else await startCall(callEngine, { contact, isVideo });
  } catch (error) {
    brovikAlertAlert(failureTitle, failureOf(error, 'Unable to start the call.').message);
  }
}

/** Handles requests in the inbox to call somebody. Returns the function that stops this. */
export const followCallRequests = (): End =>
  inbox.onChange(() => {
    const wanted = inbox.take('pendingOutgoingCall');
    if (!wanted) return;
    const { isVideo, ...contact } = wanted;
    void callPerson(contact, isVideo, contact.isGroup ? 'Group call failed' : 'Call failed');
  });
