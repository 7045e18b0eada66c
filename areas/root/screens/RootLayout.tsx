import { useGlobalSearchParams, usePathname, useSegments } from 'expo-router';
import { StatusBar } from 'expo-status-bar';
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';

import { online } from '@/areas/account/session/online';
import { runWork } from '@/areas/account/work/workItem';
import { lastAsLongAsCall } from '@/areas/calls/phone/callJobs';
import { callEngine } from '@/areas/calls/phone/phoneEngine';
import { routePathOf } from '@/navigation/routePath';
import { useAppStore } from '@/store/appStore';
import { ErrorBoundary } from '@/ui/ErrorBoundary';
import { createRootWork } from '../work/rootWork';
import '../work/startOnline';
import { Gates } from './Gates';
import { MainTree } from './MainTree';
import { StartupFailure } from './StartupScreen';

// Outside of the component: the router remounts it after a gate.
const work = runWork(createRootWork());
let isOpen = false;

/** Android also closes the layout when people swipe the app away. A call goes on then. */
async function endWork(): Promise<void> {
  await lastAsLongAsCall(callEngine);
  if (!isOpen) work.stop();
}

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
        <Gates state={state}>{() => <MainTree state={state} onReady={setStackReady} />}</Gates>
      </ErrorBoundary>
    </>
  );
}
