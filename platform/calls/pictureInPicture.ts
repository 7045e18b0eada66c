import { DeviceEventEmitter, type TurboModule, TurboModuleRegistry } from 'react-native';

import type { PictureInPicture } from './pictureInPicture.types';

/** The app's own Android module for the window of calls. A build may lack any part of it. */
interface CallWindow extends TurboModule {
  isInPictureInPicture?(): Promise<unknown>;
  enterPictureInPicture?(): Promise<unknown>;
  setConnectedVideoCallActive?(isActive: boolean, isCameraOn: boolean): Promise<unknown>;
}

const callWindow = TurboModuleRegistry.get<CallWindow>('OrvantaPiP');

export const pictureInPicture: PictureInPicture = {
  holdsApp: true,
  setCall(call) {
    // If it fails, the window still opens by its button.
    callWindow
      ?.setConnectedVideoCallActive?.(call !== null, call?.isCameraOn ?? false)
      .catch(() => {});
  },
  open: async () => (await callWindow?.enterPictureInPicture?.()) === true,
  async isAppInside() {
    const answer = await callWindow?.isInPictureInPicture?.();
    return typeof answer === 'boolean' ? answer : undefined;
  },
  onChange(handler) {
    const subscription = DeviceEventEmitter.addListener('OrvantaPiPModeChanged', (isInside) =>
      handler(isInside === true),
    );
    return () => subscription.remove();
  },
};
