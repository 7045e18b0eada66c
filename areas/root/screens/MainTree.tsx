/*
 * Declares the navigation stack and the layers that lie around it. The guards of `auth` and
 * `(tabs)` are exact opposites, so one of the two is open at any time, and recovery mode forces
 * `auth`. The online routes have a stricter guard of their own.
 */
import { Stack } from 'expo-router';
import { useEffect } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';

import type { OnlineState } from '@/areas/account/session/onlineState';
import { CallLayers, TopCallLayer } from '@/areas/calls/screens/CallLayers';
import { NotificationPeek, NotificationTray } from '@/areas/notifications/screens/NotificationTray';
import { screenLayout } from '@/navigation/screenLayout';
import { BriefNotice } from '@/ui/alerts/BriefNotice';
import BrovikAlertHost from '@/ui/alerts/BrovikAlertHost';
import { TopLayer, TopLayerPlace } from '@/ui/TopLayer';
import { useColors } from '@/ui/theme';
import { onlineRoutes } from '../onlineRoutes';

interface MainTreeProps {
  state: OnlineState;
  /** Called when the stack exists. Until then, the path may be one that its guards refuse. */
  onReady: (isReady: boolean) => void;
}

/** All screens behind the gates. Guards keep people from routes that they may not open. */
export function MainTree({ state, onReady }: MainTreeProps) {
  const { background } = useColors();
  // With an openable account that isn't admitted, the tabs are open but the online routes are not.
  // Recovery mode closes both.
  const isOnline = state.admitted && !state.recoveryMode;
  useEffect(() => {
    // Waits for the next frame after mounting. The cleanup takes the report back, so that the
    // parent doesn't count on a stack that is gone. `onReady` should keep its identity between
    // renders, as a state setter does; a new function each time would report false and then true
    // again.
    const frame = requestAnimationFrame(() => onReady(true));
    return () => {
      cancelAnimationFrame(frame);
      onReady(false);
    };
  }, [onReady]);
  // Calls, notices and alerts are placed beside the stack, not in a screen, so they stay mounted
  // when the route changes.
  return (
    <TopLayer
      value={
        <>
          <NotificationPeek />
          <TopCallLayer />
        </>
      }
    >
      <SafeAreaProvider>
        <Stack
          screenLayout={screenLayout}
          screenOptions={{ headerShown: false, contentStyle: { backgroundColor: background } }}
        >
          <Stack.Protected guard={!state.accountOpenable || state.recoveryMode}>
            <Stack.Screen name="auth" />
          </Stack.Protected>
          <Stack.Protected guard={state.accountOpenable && !state.recoveryMode}>
            <Stack.Screen name="(tabs)" />
          </Stack.Protected>
          <Stack.Protected guard={isOnline}>
            {onlineRoutes.map((name) => (
              <Stack.Screen key={name} name={name} />
            ))}
          </Stack.Protected>
        </Stack>
        <TopLayerPlace />
        <CallLayers />
      </SafeAreaProvider>
      <NotificationTray />
      <BriefNotice />
      <BrovikAlertHost />
    </TopLayer>
  );
}
