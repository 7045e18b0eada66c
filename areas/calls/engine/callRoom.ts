import { later, repeatedly, show, stateOf } from './call';
import type { Call } from './callEngine.types';
import { sendCallControl } from './controlMessages';
import { endCall } from './endCall';
import { markConnected } from './markConnected';
import { openCamera, openMicrophone } from './ownMedia';
import { announceReadiness } from './readiness';

const askAgainAfter = 1500;
const connectingDeadline = 60_000;
const returnAfter = 2000;
const connectingFailure = 'Connection timed out. Please try calling again.';

/** It may be joined already. A failure is no reason not to try again. */
export function joinRoom(call: Call): Promise<void> {
  call.joining ??= enterRoom(call).catch((error) => {
    call.joining = null;
    throw error;
  });
  return call.joining;
}

async function enterRoom(call: Call): Promise<void> {
  const { server, device } = call.engine;
  const [token, audioRoute] = await Promise.all([
    server.getRoomToken(call.record?.roomName ?? call.id),
    device.openAudio(stateOf(call).audioRoute),
  ]);
  if (call.isOver) throw new Error('The call has ended.');
  show(call, { audioRoute });
  await call.room.join(token);
}

/** Brings the own voice into the room, then the picture, and tells the other phone that it can hear. */
export async function connectMedia(call: Call): Promise<void> {
  const camera = openCamera(call);
  await Promise.all([joinRoom(call), openMicrophone(call)]);
  if (call.isOver) return;
  if (stateOf(call).isMuted) await call.room.setMicrophone(false);
  call.isReady = true;
  announceReadiness(call);
  markConnected(call);
  await camera;
}

/** From the answer on: the phones connect in a while, or the call ends. */
export function showConnecting(call: Call): void {
  show(call, { callState: 'connecting' });
  const isConnecting = () => stateOf(call).callState === 'connecting';
  const stopAsking = repeatedly(call, askAgainAfter, () => {
    if (!isConnecting()) return stopAsking();
    if (!call.isReady) return;
    // Whoever is ready answers the first message, in case his own got lost, and believes the second.
    void sendCallControl(call, 'endpoint_preparing').then(() => announceReadiness(call));
    markConnected(call);
  });
  later(call, connectingDeadline, () => {
    if (isConnecting()) void endCall(call.engine, { words: connectingFailure });
  });
}

/** The media client has given up. Only the record ends a call, and the other person may be waiting. */
export function returnToRoom(call: Call): void {
  call.joining = null;
  call.isReady = false;
  // A caller comes back when somebody answers.
  if (!['connecting', 'connected'].includes(stateOf(call).callState)) return;
  later(call, returnAfter, () => {
    connectMedia(call).catch((error) => {
      console.warn('[LiveKitCall] the room cannot be joined again yet:', error);
      returnToRoom(call);
    });
  });
}
