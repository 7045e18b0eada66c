import type { Call } from './callEngine.types';
import { sendCallControl } from './controlMessages';

/** Tells the others in the room whether they can be heard and answered by now. */
export function announceReadiness(call: Call): void {
  const type = call.isReady ? 'endpoint_ready' : 'endpoint_preparing';
  void sendCallControl(call, type, { cameraWanted: call.wantsCamera });
}
