import { type TurboModule, TurboModuleRegistry } from 'react-native';

import type { EnterFullScreen } from './fullScreen.types';

/** The app's own Android module for the window of calls. A build may lack it. */
interface CallWindow extends TurboModule {
  setCallFullScreen?(isFull: boolean): Promise<unknown>;
}

const callWindow = TurboModuleRegistry.get<CallWindow>('OrvantaPiP');

/** Without the module, the phone's own bars stay. */
const ignore = () => {};

export const enterFullScreen: EnterFullScreen = () => {
  callWindow?.setCallFullScreen?.(true).catch(ignore);
  return () => void callWindow?.setCallFullScreen?.(false).catch(ignore);
};
