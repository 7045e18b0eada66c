import { withDeadline } from '@/base/async';
import { log, pause, show, showNotice, stateOf } from './call';
import type { Call } from './callEngine.types';

const maxMicrophoneAttempts = 3;
const microphoneTimeout = 8000;
const cameraTimeout = 6000;

/** Throws if the microphone can't be opened: there is no call without it. */
export async function openMicrophone(call: Call): Promise<void> {
  for (let attempt = 1; !call.isOver; attempt++) {
    try {
      const message = 'Microphone publication timed out';
      // People who return to a call stay muted.
      const isOn = !stateOf(call).isMuted;
      await withDeadline(call.room.setMicrophone(isOn), microphoneTimeout, message);
      return log(call, 'local_microphone_ready', { attempt });
    } catch (error) {
      console.warn('[LiveKitCall] microphone failed:', error);
      if (attempt === maxMicrophoneAttempts) throw error;
      await pause(call.engine, 500 * attempt);
    }
  }
}

/**
 * Call it when the phone has started to join. Never throws: without the camera, the call continues as
 * an audio call.
 */
export async function openCamera(call: Call): Promise<void> {
  if (!call.wantsCamera || call.isOver) return;
  try {
    const opening = call.room.setCamera(true);
    // The camera's time begins in the room: joining can take all of it on a slow phone or network.
    await Promise.race([opening, call.joining?.catch(() => {})]);
    const timeout = pause(call.engine, cameraTimeout).then(() => {
      throw new Error('Camera publication timed out');
    });
    await Promise.race([opening, timeout]);
  } catch (error) {
    if (call.isOver) return;
    console.warn('[LiveKitCall] camera connection degraded to audio:', error);
    log(call, 'local_camera_connection_degraded', { error: String(error) });
    call.wantsCamera = false;
    show(call, { isCamOff: true });
    showNotice(call, 'Camera could not start promptly. The call is continuing with audio.');
    // It may still start later, unexpectedly.
    call.room.setCamera(false).catch(() => {});
  }
}
