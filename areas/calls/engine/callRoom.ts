import { isHost, later, repeatedly, roomNameOf, show, stateOf } from './call';
import type { Call } from './callEngine.types';
import { sendCallControl } from './controlMessages';
import { endCall } from './endCall';
import { markConnected } from './markConnected';
import { openCamera, openMicrophone } from './ownMedia';
import { leaveFullRoom } from './participants/leaveFullRoom';
import { announceReadiness } from './readiness';

const readinessInterval = 1500;
const connectingTimeout = 60_000;
const rejoinDelay = 2000;
const timeoutMessage = 'Connection timed out. Please try calling again.';

/** Joins once. After a failure, the next call tries again. */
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
    server.getRoomToken(roomNameOf(call)),
    device.openAudio(stateOf(call).audioRoute),
  ]);
  if (call.isOver) throw new Error('The call has ended.');
  show(call, { audioRoute });
  await call.room.join(token);
  leaveFullRoom(call);
}

/** Joins with the microphone, and tells the other phone. The camera may follow later. */
export async function connectMedia(call: Call): Promise<void> {
  const joining = joinRoom(call);
  const camera = openCamera(call);
  await Promise.all([joining, openMicrophone(call)]);
  if (call.isOver) return;
  call.isReady = true;
  announceReadiness(call);
  markConnected(call);
  await camera;
}

/** After the answer: ends the call if the phones don't connect in time. */
export function showConnecting(call: Call): void {
  show(call, { callState: 'connecting' });
  const isConnecting = () => stateOf(call).callState === 'connecting';
  const stopAsking = repeatedly(call, readinessInterval, () => {
    if (!isConnecting()) return stopAsking();
    if (!call.isReady) return;
    // The other phone's message may have been lost: it answers "preparing" with its own state.
    void sendCallControl(call, 'endpoint_preparing').then(() => announceReadiness(call));
    markConnected(call);
  });
  later(call, connectingTimeout, () => {
    if (isConnecting()) void endCall(call.engine, { message: timeoutMessage });
  });
}

/** Joins again after the media client has given up. Only the record ends a call. */
export function returnToRoom(call: Call): void {
  // The old room reports its loss again when the microphone opens for the new one.
  if (call.isReturning) return;
  call.joining = null;
  call.isReady = false;
  // A caller joins again after the answer, but a host is already waiting in the room.
  if (!['connecting', 'connected'].includes(stateOf(call).callState) && !isHost(call)) return;
  call.isReturning = true;
  later(call, rejoinDelay, async () => {
    const hasFailed = await connectMedia(call).then(
      () => false,
      (error) => {
        console.warn('[LiveKitCall] the room cannot be joined again yet:', error);
        return true;
      },
    );
    call.isReturning = false;
    const isLost = hasFailed || call.room.view().connection === 'lost';
    if (isLost && !call.isOver) returnToRoom(call);
  });
}
