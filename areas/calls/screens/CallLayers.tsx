import { ActiveCallScreen } from './ActiveCallScreen';
import { IncomingCallScreen } from './IncomingCallScreen';

/** What calls show above all screens, the highest last. */
export const CallLayers = () => (
  <>
    <ActiveCallScreen />
    <IncomingCallScreen />
  </>
);
