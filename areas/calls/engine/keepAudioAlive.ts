import { currentCall, stateOf } from './call';
import type { CallEngine } from './callEngine.types';

/**
 * Android can take the sound and the microphone from a call when the app moves between front and
 * background, so claim them again. People who are muted stay so.
 */
export async function keepCallAudioAlive(engine: CallEngine): Promise<void> {
  const call = currentCall(engine);
  // While the phone isn't in the room, joining again opens both.
  if (!call?.isReady || stateOf(call).callState !== 'connected') return;
  try {
    await engine.device.openAudio(stateOf(call).audioRoute);
    if (!call.isOver) await call.room.setMicrophone(!stateOf(call).isMuted);
  } catch (error) {
    console.warn('[LiveKitCall] background audio keepalive failed:', error);
  }
}
