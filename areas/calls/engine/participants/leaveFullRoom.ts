import { isHost, stateOf } from '../call';
import type { Call } from '../callEngine.types';
import { closeCall, goodbyeOf } from '../closeCall';
import { participantLimit } from './participants';

/** Several people may have answered at once. The last ones leave again, but never the host. */
export function leaveFullRoom(call: Call): void {
  const { isVideoCall, callParticipants } = stateOf(call);
  const limit = participantLimit(isVideoCall);
  if (call.isOver || isHost(call) || 1 + callParticipants.length <= limit) return;
  void closeCall(call, {
    goodbye: goodbyeOf(call, 'capacity_full'),
    end: { status: 'ended', reason: 'busy', by: call.role },
  });
  const kind = isVideoCall ? 'Video' : 'Audio';
  const message = `${kind} group calls support up to ${limit} live participants.`;
  call.engine.device.alert('Group call full', message);
}
