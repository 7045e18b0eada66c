import { ActiveCallScreen } from './ActiveCallScreen';
import { IncomingCallScreen } from './IncomingCallScreen';

/** The screens of calls, above everything else. */
export const CallLayers = () => (
  <>
    <ActiveCallScreen />
    <IncomingCallScreen />
  </>
);
