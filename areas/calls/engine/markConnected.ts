import type { RoomPerson } from '@/platform/calls/mediaRoom.types';
import { show, stateOf } from './call';
import type { Call } from './callEngine.types';

/** Phones that haven't reported their state count as ready with an open microphone. */
const isReady = ({ readiness }: Call, { visit, microphone }: RoomPerson): boolean =>
  readiness.get(visit) ?? microphone === 'on';

/**
 * Marks the call as connected once both phones are ready. Each phone decides for itself. Call this
 * after every change that may matter.
 */
export function markConnected(call: Call): void {
  if (call.isOver || !call.isReady) return;
  const { callState, callParticipants } = stateOf(call);
  if (callState !== 'connecting' || !callParticipants.some((one) => isReady(call, one))) return;
  const { clock, server } = call.engine;
  show(call, { callState: 'connected', connectedAt: clock.now() });
  // The other phone does the same, and the server ignores the second request.
  server.confirmConnected(call.id).catch((error) => {
    console.warn('[LiveKitCall] async authoritative connected transition failed:', error);
  });
}
