import type { RoomPerson } from '@/platform/calls/mediaRoom.types';
import { isHost, show, stateOf } from './call';
import type { Call } from './callEngine.types';
import { reportHealth } from './health/ownHealth';
import { announceJoining } from './readiness';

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
  const isWaiting = callState === 'connecting' || (callState === 'ringing' && isHost(call));
  if (!isWaiting || !callParticipants.some((one) => isReady(call, one))) return;
  const { clock, server, device } = call.engine;
  device.stopRingback();
  show(call, { callState: 'connected', connectedAt: clock.now() });
  // The sound that now begins may have changed the route.
  void device.openAudio(stateOf(call).audioRoute);
  reportHealth(call);
  // The members' own phones report their calls.
  if (isHost(call)) return;
  announceJoining(call);
  // The other phone does the same, and the server ignores the second request.
  server.confirmConnected(call.id).catch((error) => {
    console.warn('[LiveKitCall] async authoritative connected transition failed:', error);
  });
}
