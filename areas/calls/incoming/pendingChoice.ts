import { fieldsOf, firstText } from '@/base/fields';
import { inbox } from '@/navigation/inbox';
import { callService } from '@/platform/calls/callService';
import { getActiveCall } from '../records/callsRepository';
import { answerCall } from './answerCall';
import { forgetCall, mayRing } from './ringingCalls';
import { showCall } from './showCall';
import { declineCall } from './turnAway';

interface PendingChoice {
  callId: string;
  action: string;
  withCamera: boolean;
}

/** Made on Android's ringing screen, or by opening a notification or a link. */
async function findChoice(): Promise<PendingChoice | null> {
  const kept = fieldsOf(await callService?.peekPendingCallAction?.());
  const callId = firstText(kept, 'callId');
  if (callId) {
    return { callId, action: firstText(kept, 'action'), withCamera: kept.cameraEnabled !== false };
  }
  const pending = inbox.look('pendingCallId');
  const action = inbox.look('pendingCallAction') ?? '';
  return pending ? { callId: pending, action, withCamera: true } : null;
}

/** Answers, declines or shows a call as chosen outside of the app. */
export async function handlePendingChoice(me: string): Promise<void> {
  const choice = await findChoice();
  if (!choice) return;
  const { callId, action, withCamera } = choice;
  const call = await getActiveCall(callId);
  inbox.leave({ pendingCallId: undefined });
  if (!call || !mayRing(call, me)) forgetCall(callId);
  else if (action === 'answer') void answerCall(call, withCamera);
  else if (action === 'decline') void declineCall(call);
  else showCall(call, me);
  await callService?.acknowledgePendingCallAction?.(callId, action || 'show');
}
