import { fieldsOf } from '@/base/fields';
import { inbox } from '@/navigation/inbox';
import { callService } from '@/platform/calls/callService';

/** Keeps the screen on while a call rings. */
export const INCOMING_CALL_TAG = 'orvanta-incoming-call';

/**
 * Leaves a call for the part of the app that rings. What the person chose to do with it belongs to
 * this call alone: another call never inherits an answer.
 */
export function announceCall(callId: string, action = ''): void {
  const chosen = inbox.look('pendingCallId') === callId ? inbox.look('pendingCallAction') : null;
  inbox.leave({ pendingCallId: callId, pendingCallAction: action || chosen || '' });
}

/**
 * Anybody can make a link that says "answer", which would open the microphone: it counts only where
 * the phone's own ringing screen says the same.
 */
export async function isActionAllowed(callId: string, action: string): Promise<boolean> {
  if (action !== 'answer') return true;
  const pending = fieldsOf(await callService?.peekPendingCallAction?.().catch(() => null));
  return pending.callId === callId && pending.action === action;
}
