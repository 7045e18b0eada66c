import { currentCall, log } from './call';
import { endOf } from './callEnds';
import type { CallEngine } from './callEngine.types';
import { closeCall, goodbyeOf } from './closeCall';

/**
 * Ends the current call. Returns whether the server has confirmed it. A message says why the call ended by
 * itself.
 */
export async function endCall(engine: CallEngine, { message = '' } = {}): Promise<boolean> {
  const call = currentCall(engine);
  if (!call) return false;
  log(call, message ? 'end_call_timeout' : 'end_call_pressed');
  return closeCall(call, {
    shown: { as: 'ended', reason: message, for: message ? 2000 : 120 },
    goodbye: goodbyeOf(call, 'user_ended'),
    end: endOf(call),
  });
}
