import { pictureInPicture } from '@/platform/calls/pictureInPicture';
import type { WindowCall } from '@/platform/calls/pictureInPicture.types';
import { currentCall, log } from '../engine/call';
import type { CallEngine, CallEngineState } from '../engine/callEngine.types';
import { mainVideo } from './mainVideo';

const isConnectedVideo = ({ callState, isVideoCall }: CallEngineState): boolean =>
  callState === 'connected' && isVideoCall;

/** The call for the system's small window, if there is one. */
export function windowCall(state: CallEngineState): WindowCall | null {
  // In browsers the window has only the video, and the screen of the call comes first.
  const fits = isConnectedVideo(state) && (pictureInPicture.holdsApp || state.isMinimised);
  return fits ? { video: mainVideo(state), isCameraOn: !state.isCamOff } : null;
}

/** Leaves the screen to something else. A video continues in the system's small window. */
export async function minimiseCall(engine: CallEngine): Promise<void> {
  const { store, device } = engine;
  const call = currentCall(engine);
  const hasVideo = isConnectedVideo(store.getState());
  if (!hasVideo || !pictureInPicture.holdsApp) store.setState({ isMinimised: true });
  if (!call || !hasVideo) return;
  log(call, 'video_pip_requested');
  const isOpen = await pictureInPicture.open().catch((error) => {
    console.warn('[LiveKitCall] PiP entry failed:', error);
    return false;
  });
  // In browsers, the bubble is enough.
  if (isOpen || !pictureInPicture.holdsApp) return;
  device.alert(
    'Video window unavailable',
    'Allow Picture-in-picture for Orvanta in Android settings, then try again. Your call is still active.',
  );
}

/** The person is back from the small window. */
export function restoreCall({ store }: CallEngine): void {
  if (isConnectedVideo(store.getState())) store.setState({ isMinimised: false });
}
