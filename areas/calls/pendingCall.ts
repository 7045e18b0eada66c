import { fieldsOf } from '@/base/fields';
import { inbox } from '@/navigation/inbox';
import { callService } from '@/platform/calls/callService';

export const INCOMING_CALL_TAG = 'orvanta-incoming-call';

/** Passes a call to the call engine. A chosen action is kept only for the same call. */
export function announceCall(callId: string, action = ''): void {
  const chosen = inbox.look('pendingCallId') === callId ? inbox.look('pendingCallAction') : null;
  inbox.leave({ pendingCallId: callId, pendingCallAction: action || chosen || '' });
}

/**
 * Anybody can make a link that answers a call, which opens the microphone. So "answer" counts only
 * if it was chosen on the phone's own ringing screen.
 */
export async function isActionAllowed(callId: string, action: string): Promise<boolean> {
  if (action !== 'answer') return true;
  const pending = fieldsOf(await callService?.peekPendingCallAction?.().catch(() => null));
  return pending.callId === callId && pending.action === action;
}
