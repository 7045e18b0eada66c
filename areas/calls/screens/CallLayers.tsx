import { useAppStore } from '@/store/appStore';
import { Overlay } from '@/ui/Overlay';
import { darkColors, ThemeColors } from '@/ui/theme';
import { ActiveCallScreen } from './ActiveCallScreen';
import { CallBubble } from './CallBubble';
import { IncomingCallScreen } from './IncomingCallScreen';
import { LockedCall } from './LockedCall';
import { useCallLayer } from './useCallEngine';
import { WindowCall } from './WindowCall';

/** The screens of calls, above everything else. */
export function CallLayers() {
  const layer = useCallLayer();
  const coversApp = layer === 'lockScreen' || layer === 'window';
  // Overlays that mount later are on top.
  return (
    <>
      {layer === 'screen' && <ActiveCallScreen />}
      {/* Keeps the back action and screen readers away from the app. `TopCallLayer` fills it. */}
      {coversApp && <Overlay aria-label="Call" animationType="none" />}
      <IncomingCallScreen />
    </>
  );
}

/** What shows a call above all overlays. */
export function TopCallLayer() {
  const layer = useCallLayer();
  const isRinging = useAppStore((state) => state.incomingCall !== null);
  return (
    <ThemeColors value={darkColors}>
      {layer === 'lockScreen' && <LockedCall />}
      {layer === 'window' && <WindowCall />}
      {layer === 'bubble' && !isRinging && <CallBubble />}
    </ThemeColors>
  );
}
