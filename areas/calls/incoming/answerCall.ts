import { brovikAlertAlert } from '@/base/alerts/alertBus';
import type { CallRecord } from '@/contract/calls';
import { callService } from '@/platform/calls/callService';
import { AnswerProblem, answerIncomingCall } from '../engine/answerCall';
import { callEngine } from '../phone/phoneEngine';

/** Answers a call. If that fails, it keeps ringing and an alert says why. */
export async function answerCall(incoming: CallRecord, withCamera = true): Promise<void> {
  try {
    await answerIncomingCall(callEngine, { incoming, withCamera });
  } catch (error) {
    console.warn('[CallEngine] incoming answer failed', error);
    callService?.acknowledgePendingCallAction?.(incoming.callId, 'answer').catch(() => {});
    const title = error instanceof AnswerProblem ? error.title : 'Could not answer';
    const message = error instanceof Error ? error.message : '';
    brovikAlertAlert(title, message || 'Please try answering again.');
  }
}
