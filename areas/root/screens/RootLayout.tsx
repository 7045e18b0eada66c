import { useGlobalSearchParams, usePathname, useSegments } from 'expo-router';
import { StatusBar } from 'expo-status-bar';
import { useEffect, useState } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { useStore } from 'zustand';

import OrvantaEulaGate from '@/areas/account/screens/agreement/OrvantaEulaGate';
import { online } from '@/areas/account/session/online';
import type { OnlineState } from '@/areas/account/session/onlineState';
import { runWork } from '@/areas/account/work/workItem';
import { lastAsLongAsCall } from '@/areas/calls/phone/callJobs';
import { callEngine } from '@/areas/calls/phone/phoneEngine';
import { routePathOf } from '@/navigation/routePath';
import { useAppStore } from '@/store/appStore';
import { Button } from '@/ui/Button';
import { ErrorBoundary } from '@/ui/ErrorBoundary';
import { createRootWork } from '../work/rootWork';
import { MainTree } from './MainTree';
import { StartupFailure, StartupScreen } from './StartupScreen';

// Outside of the component: the router remounts it after a gate.
const work = runWork(createRootWork());
let isOpen = false;

/** Android also closes the layout when people swipe the app away. A call goes on then. */
async function endWork(): Promise<void> {
  await lastAsLongAsCall(callEngine);
  if (!isOpen) work.stop();
}

online.start();

/** Decides which screens are accessible, and runs the app's background work. */
export function RootLayout() {
  const state = useStore(online.store);
  const path = routePathOf(usePathname());
  const params = useGlobalSearchParams();
  const [isStackReady, setStackReady] = useState(false);
  // An unknown address: +not-found is about to redirect to Home.
  const isUnknownAddress = useSegments().some((segment) => segment === '+not-found');
  const navigationReady = isStackReady && !isUnknownAddress;
  const incomingCallId = useAppStore((store) => store.incomingCall?.callId ?? '');

  // After each render: restarts the work whose inputs have changed.
  useEffect(() => work.update({ ...state, path, params, navigationReady, incomingCallId }));
  useEffect(() => {
    isOpen = true;
    return () => {
      isOpen = false;
      setTimeout(() => void endWork());
    };
  }, []);

  return (
    <>
      <StatusBar style="light" />
      <ErrorBoundary instead={(retry) => <StartupFailure onRetry={retry} />}>
        <Gates state={state} onStackReady={setStackReady} />
      </ErrorBoundary>
    </>
  );
}

interface GatesProps {
  state: OnlineState;
  onStackReady: (isReady: boolean) => void;
}

function Gates({ state, onStackReady }: GatesProps) {
  if (state.agreementAccepted === null) {
    if (state.agreementReadFailed) return <StartupFailure onRetry={online.retryAgreement} />;
    return <StartupScreen />;
  }
  if (!state.agreementAccepted) {
    const accept = () => online.note({ agreementAccepted: true });
    return (
      <SafeAreaProvider>
        <OrvantaEulaGate onAccepted={accept} />
      </SafeAreaProvider>
    );
  }
  if (!state.hydrated) {
    if (state.hydrationFailed) return <StartupFailure onRetry={online.retryHydration} />;
    return <StartupScreen />;
  }
  if (!state.showRestoreAccess) return <MainTree state={state} onReady={onStackReady} />;
  const isValidating = !state.offline && !state.validationFailed && !state.verifiedSession;
  return (
    <StartupScreen
      message={state.offline ? 'Connect to restore access.' : 'Restore access to your account.'}
    >
      <Button
        label="Try again"
        kind="quiet"
        busy={isValidating}
        onPress={() => online.validation.revalidate()}
      />
      <Button label="Verify existing account" onPress={() => online.enterRecoveryMode()} />
    </StartupScreen>
  );
}
