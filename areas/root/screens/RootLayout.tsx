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

// Outside of the component: the router remounts it after a gate.
const session = createRootSession();
const work = runWork(createRootWork(), session);

/** Decides which screens are accessible, and runs the app's background work. */
export function RootLayout() {
  const root = useRoot();

  // After each render: restarts the work whose inputs have changed.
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
  // The stack in `MainTree`. Until it exists, the path may be one that its guards refuse.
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
