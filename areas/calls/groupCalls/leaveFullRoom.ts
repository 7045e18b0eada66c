/*
 * Takes this phone out of a call that holds more people than its limit, then tells the person why.
 */
import { stateOf } from '../engine/call';
import type { Call } from '../engine/callEngine.types';
import { closeCall, goodbyeOf } from '../engine/closeCall';
import { settleEnd } from '../engine/endCall';
import { participantLimit } from './participants';

/** Several people may have answered at once. The last ones leave again. */
export function leaveFullRoom(call: Call): void {
  const { isVideoCall, callParticipants } = stateOf(call);
  const limit = participantLimit(isVideoCall);
  // This phone counts too: with a limit of 6, five others are fine, and a sixth makes it leave.
  if (call.isOver || 1 + callParticipants.length <= limit) return;
  closeCall(call, { goodbye: goodbyeOf(call, 'capacity_full') });
  void settleEnd(call, { status: 'ended', reason: 'busy', by: call.role });
  const kind = isVideoCall ? 'Video' : 'Audio';
  const message = `${kind} group calls support up to ${limit} live participants.`;
  call.engine.device.alert('Group call full', message);
}
