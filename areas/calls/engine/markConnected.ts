import type { RoomPerson } from '@/platform/calls/mediaRoom.types';
import { show, stateOf } from './call';
import type { Call } from './callEngine.types';

/** Whoever has said nothing about it counts by the own microphone. */
const isReady = ({ readiness }: Call, { visit, microphone }: RoomPerson): boolean =>
  readiness.get(visit) ?? microphone === 'on';

/**
 * The call counts as connected when two people can hear each other, which each phone finds out by
 * itself. Call this whenever something may have changed about that.
 */
export function markConnected(call: Call): void {
  if (call.isOver || !call.isReady) return;
  const { callState, callParticipants } = stateOf(call);
  if (callState !== 'connecting' || !callParticipants.some((one) => isReady(call, one))) return;
  const { clock, server } = call.engine;
  show(call, { callState: 'connected', connectedAt: clock.now() });
  // The other phone tells the server as well, and one of the two is late.
  server.confirmConnected(call.id).catch((error) => {
    console.warn('[LiveKitCall] async authoritative connected transition failed:', error);
  });
}
