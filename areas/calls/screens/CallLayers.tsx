import { ActiveCallScreen } from './ActiveCallScreen';
import { CallBubble } from './CallBubble';
import { IncomingCallScreen } from './IncomingCallScreen';

/** The screens of calls, above everything else. */
export const CallLayers = () => (
  <>
    <CallBubble />
    <ActiveCallScreen />
    <IncomingCallScreen />
  </>
);
