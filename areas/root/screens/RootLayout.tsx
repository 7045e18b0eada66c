import { usePathname, useRootNavigationState } from 'expo-router';
import { StatusBar } from 'expo-status-bar';
import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { useStore } from 'zustand';

import OrvantaEulaGate from '@/areas/account/screens/agreement/OrvantaEulaGate';
import { routePathOf } from '@/navigation/routePath';
import { useAppStore } from '@/store/appStore';
import { Button } from '@/ui/Button';
import { createRootSession, describeRoot, type RootSnapshot } from '../rootSession';
import { createRootWork } from '../work/rootWork';
import { runWork } from '../work/workItem';
import { MainTree } from './MainTree';
import { StartupFailure, StartupScreen } from './StartupScreen';

// The router builds its root anew when a gate has taken its place; what the app knows stays.
const session = createRootSession();
const work = runWork(createRootWork(), session);

/** Decides what may be seen at all, and keeps the app's own work running behind it. */
export function RootLayout() {
  const root = useRoot();

  // After each picture: whatever changed with it starts anew, in its order.
  useEffect(() => work.update(root));
  useEffect(() => work.hold(), []);

  return (
    <GestureHandlerRootView style={styles.fill}>
      <StatusBar style="light" />
      <Gates root={root} />
    </GestureHandlerRootView>
  );
}

function useRoot(): RootSnapshot {
  const user = useAppStore((state) => state.user);
  const onlineRecoveryRequested = useAppStore((state) => state.onlineRecoveryRequested);
  const incomingCallId = useAppStore((state) => state.incomingCall?.docId ?? '');
  const rootState = useStore(session.store);
  const validation = useStore(session.validation.store);
  const path = routePathOf(usePathname());
  // The stack in MainTree: until it stands, the path may name a route that it refuses.
  const navigationKey = useRootNavigationState()?.routes[0]?.state?.key ?? '';
  return describeRoot({
    root: rootState,
    validation,
    pendingVerifiedSession: session.validation.pendingVerifiedSession,
    user,
    onlineRecoveryRequested,
    incomingCallId,
    path,
    navigationKey,
  });
}

interface GatesProps {
  root: RootSnapshot;
}

function Gates({ root }: GatesProps) {
  if (root.agreementAccepted === null) {
    if (root.agreementReadFailed) return <StartupFailure onRetry={session.retryAgreement} />;
    return <StartupScreen />;
  }
  if (!root.agreementAccepted) {
    const accept = () => session.store.setState({ agreementAccepted: true });
    return (
      <SafeAreaProvider>
        <OrvantaEulaGate onAccepted={accept} />
      </SafeAreaProvider>
    );
  }
  if (!root.hydrated) {
    if (root.hydrationFailed) return <StartupFailure onRetry={session.retryHydration} />;
    return <StartupScreen />;
  }
  if (!root.showRestoreAccess) return <MainTree root={root} />;
  const isValidating = !root.offline && !root.validationFailed && !root.verifiedSession;
  return (
    <StartupScreen
      message={root.offline ? 'Connect to restore access.' : 'Restore access to your account.'}
    >
      <Button
        label="Try again"
        kind="quiet"
        busy={isValidating}
        onPress={() => session.validation.revalidate()}
      />
      <Button label="Verify existing account" onPress={() => session.enterRecoveryMode()} />
    </StartupScreen>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
});
