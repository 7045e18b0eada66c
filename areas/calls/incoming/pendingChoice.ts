import { repeatable } from '@/base/async';
import { fieldsOf, firstText } from '@/base/fields';
import { inbox } from '@/navigation/inbox';
import { callService } from '@/platform/calls/callService';
import { useAppStore } from '@/store/appStore';
import { currentCall } from '../engine/call';
import { endCall } from '../engine/endCall';
import { callEngine } from '../phone/phoneEngine';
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

/** Made on Android's own call screens, or by opening a notification or a link. */
async function findChoice(): Promise<PendingChoice | null> {
  const kept = fieldsOf(await callService?.peekPendingCallAction?.());
  const keptAction = firstText(kept, 'action');
  if (keptAction) {
    const withCamera = kept.cameraEnabled !== false;
    return { callId: firstText(kept, 'callId'), action: keptAction, withCamera };
  }
  const pending = inbox.look('pendingCallId');
  const action = inbox.look('pendingCallAction') ?? '';
  return pending ? { callId: pending, action, withCamera: true } : null;
}

/** Answers, declines, shows or ends a call as chosen outside of the app. */
export const handlePendingChoice = repeatable(async () => {
  const choice = await findChoice();
  const me = useAppStore.getState().user?.ovUserId;
  if (!choice || !me) return;
  const { callId, action } = choice;
  if (action === 'terminal') hangUp(callId);
  else await follow(choice, me);
  await callService?.acknowledgePendingCallAction?.(callId, action || 'show');
});

/** The call may have ended in the meantime. "" is any call. */
function hangUp(callId: string): void {
  if (['', currentCall(callEngine)?.id].includes(callId)) void endCall(callEngine);
}

async function follow({ callId, action, withCamera }: PendingChoice, me: string): Promise<void> {
  const call = await getActiveCall(callId);
  inbox.leave({ pendingCallId: undefined });
  if (!call || !mayRing(call, me)) forgetCall(callId);
  else if (action === 'answer') void answerCall(call, withCamera);
  // Awaited, as Android may stop the app right after.
  else if (action === 'decline') await declineCall(call);
  else showCall(call, me);
}
