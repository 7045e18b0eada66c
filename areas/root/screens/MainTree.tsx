import { Stack } from 'expo-router';
import { SafeAreaProvider } from 'react-native-safe-area-context';

import { CallEngineProvider } from '@/areas/calls/screens/CallEngineProvider';
import {
  GlobalActiveCallMiniOverlay,
  GlobalCallWaitingBanner,
  GlobalFullScreenCallOverlay,
  GlobalIncomingCallModal,
  GlobalLockedCallOverlay,
  useIncomingCalls,
} from '@/areas/calls/screens/CallOverlays';
import { NotificationTray } from '@/areas/notifications/screens/NotificationTray';
import BrovikAlertHost from '@/ui/alerts/BrovikAlertHost';
import { useColors } from '@/ui/theme';
import type { RootSnapshot } from '../rootSession';

function RootIncomingCallRuntime() {
  useIncomingCalls();
  return null;
}

interface MainTreeProps {
  root: RootSnapshot;
}

/** All screens behind the gates. Guards keep people from routes that they may not open. */
export function MainTree({ root }: MainTreeProps) {
  const { background } = useColors();
  const isOnline = root.admitted && !root.recoveryMode;
  return (
    <>
      <SafeAreaProvider>
        {isOnline && <RootIncomingCallRuntime />}
        <CallEngineProvider admitted={isOnline}>
          <Stack
            screenOptions={{ headerShown: false, contentStyle: { backgroundColor: background } }}
          >
            <Stack.Protected guard={!root.accountOpenable || root.recoveryMode}>
              <Stack.Screen name="auth" />
            </Stack.Protected>
            <Stack.Protected guard={root.accountOpenable && !root.recoveryMode}>
              <Stack.Screen name="(tabs)" />
            </Stack.Protected>
            <Stack.Protected guard={isOnline}>
              <Stack.Screen name="kelbo-create-business" />
              <Stack.Screen name="cofra/funding" />
              <Stack.Screen name="staff-invitation" />
              <Stack.Screen name="tban" />
              <Stack.Screen name="in-app/index" />
            </Stack.Protected>
          </Stack>
          {isOnline && (
            <>
              <GlobalIncomingCallModal />
              <GlobalCallWaitingBanner />
              <GlobalFullScreenCallOverlay />
              <GlobalActiveCallMiniOverlay />
              <GlobalLockedCallOverlay />
            </>
          )}
        </CallEngineProvider>
      </SafeAreaProvider>
      <NotificationTray />
      <BrovikAlertHost />
    </>
  );
}
