/*
 * Connects the app's answer action to the call engine: it adds the caller's name to the record,
 * lets the engine answer, and turns a failure into an alert instead of throwing.
 */
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { failureOf } from '@/base/failure';
import type { CallRecord } from '@/contract/calls';
import { callService } from '@/platform/calls/callService';
import { AnswerProblem, answerIncomingCall } from '../engine/answerCall';
import { withCallerName } from '../phone/contactNames';
import { callEngine } from '../phone/phoneEngine';

/** Answers a call. If that fails, it keeps ringing and an alert says why. */
export async function answerCall(call: CallRecord, withCamera = true): Promise<void> {
  try {
    await answerIncomingCall(callEngine, { incoming: withCallerName(call), withCamera });
  } catch (error) {
    console.warn('[CallEngine] incoming answer failed', error);
    // The pending answer is acknowledged even though it failed. Where the service or the method
    // doesn't exist, nothing happens, and a rejection is dropped.
    callService?.acknowledgePendingCallAction?.(call.callId, 'answer').catch(() => {});
    const title = error instanceof AnswerProblem ? error.title : 'Could not answer';
    brovikAlertAlert(title, failureOf(error, 'Please try answering again.').message);
  }
}
