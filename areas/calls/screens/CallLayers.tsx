import { useEffect } from 'react';

import { coverPages } from '@/navigation/pageInSight';
import { useAppStore } from '@/store/appStore';
import { Overlay } from '@/ui/Overlay';
import { darkColors, ThemeColors } from '@/ui/theme';
import { ActiveCallScreen } from './active/ActiveCallScreen';
import { CallBubble } from './CallBubble';
import { IncomingCallScreen } from './incoming/IncomingCallScreen';
import { LockedCall } from './LockedCall';
import { useCallLayer } from './useCallEngine';
import { WindowCall } from './WindowCall';

const useIsRinging = (): boolean => useAppStore((state) => state.incomingCall !== null);

/** The screens of calls, above everything else. */
export function CallLayers() {
  const layer = useCallLayer();
  const coversApp = layer === 'lockScreen' || layer === 'window';
  const isRinging = useIsRinging();
  const coversPages = coversApp || layer === 'screen' || isRinging;
  useEffect(() => {
    coverPages(coversPages);
    return () => coverPages(false);
  }, [coversPages]);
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
  const isRinging = useIsRinging();
  return (
    <ThemeColors value={darkColors}>
      {layer === 'lockScreen' && <LockedCall />}
      {layer === 'window' && <WindowCall />}
      {layer === 'bubble' && !isRinging && <CallBubble />}
    </ThemeColors>
  );
}
