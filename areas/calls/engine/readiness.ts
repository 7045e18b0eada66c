import type { Call } from './callEngine.types';
import { sendCallControl } from './controlMessages';

/** Tells the other phones whether this one has joined with its microphone. */
export function announceReadiness(call: Call): void {
  const type = call.isReady ? 'endpoint_ready' : 'endpoint_preparing';
  void sendCallControl(call, type, { cameraWanted: call.wantsCamera });
}
