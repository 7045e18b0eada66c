import { currentCall, show, showNotice, stateOf } from './call';
import type { CallEngine } from './callEngine.types';
import { sendCallControl } from './controlMessages';

// The buttons of a call. They never throw: the buttons show whether it has worked.

export async function toggleMute(engine: CallEngine): Promise<void> {
  const call = currentCall(engine);
  if (!call) return;
  const isMuted = !stateOf(call).isMuted;
  try {
    await call.room.setMicrophone(!isMuted);
    show(call, { isMuted });
    await sendCallControl(call, 'mute_state', { muted: isMuted });
  } catch (error) {
    console.warn('[LiveKitCall] mute toggle failed:', error);
  }
}

export async function toggleCamera(engine: CallEngine): Promise<void> {
  const call = currentCall(engine);
  if (!call) return;
  const isCamOff = !stateOf(call).isCamOff;
  try {
    await call.room.setCamera(!isCamOff);
    // Also after joining again.
    call.wantsCamera = !isCamOff;
    show(call, { isCamOff });
  } catch (error) {
    console.warn('[LiveKitCall] camera toggle failed:', error);
    showNotice(call, 'The camera could not be switched on.');
  }
}

export async function toggleSpeaker(engine: CallEngine): Promise<void> {
  const call = currentCall(engine);
  if (!call) return;
  const wanted = stateOf(call).audioRoute === 'speaker' ? 'earpiece' : 'speaker';
  const audioRoute = await engine.device.openAudio(wanted);
  show(call, { audioRoute });
}
