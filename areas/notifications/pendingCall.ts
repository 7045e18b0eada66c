import { fieldsOf } from '@/base/fields';
import { handOff } from '@/navigation/handOff';
import { callService } from '@/platform/calls/callService';

/** Keeps the screen on while a call rings. */
export const INCOMING_CALL_TAG = 'orvanta-incoming-call';

/**
 * Leaves a call for the part of the app that rings. What the person chose to do with it belongs to
 * this call alone: another call never inherits an answer.
 */
export function announceCall(callId: string, action: string | null = null): void {
  if (handOff.pendingCallId !== callId) handOff.pendingCallAction = null;
  handOff.pendingCallId = callId;
  if (action) handOff.pendingCallAction = action;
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
