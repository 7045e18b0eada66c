import { type ComponentType, useEffect, useLayoutEffect, useState } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { useStore } from 'zustand';

import { unsentSignOuts } from '@/areas/account/appWork';
import { AuthScreen } from '@/areas/account/screens/signIn/AuthScreen';
import { online } from '@/areas/account/session/online';
import { runWork } from '@/areas/account/work/workItem';
import { createTelemetryWork } from '@/areas/telemetry/appWork';
import { fieldsOf } from '@/base/fields';
import { openNewVersion } from '@/navigation/newVersion';
import { firstScreenShown } from '@/platform/app/firstScreen.web';
import { reportError } from '@/platform/app/uncaughtErrors';
import { ErrorBoundary } from '@/ui/ErrorBoundary';
import '../work/startOnline';
import { Gates } from './Gates';
import { StartupFailure, StartupScreen } from './StartupScreen';

const loadApp = () => import('../wholeApp');

/**
 * What a browser loads first: all that people need until they are signed in, without the router. The
 * whole app comes meanwhile, in one piece, so that everything in it opens at once. From then on it
 * decides by itself what shows, also after a sign-out.
 */
export function FirstPage() {
  const [App, setApp] = useState<ComponentType>();
  return App ? <App /> : <Entrance onOpen={(loaded) => setApp(() => loaded)} />;
}

interface EntranceProps {
  onOpen: (app: ComponentType) => void;
}

function Entrance({ onOpen }: EntranceProps) {
  const state = useStore(online.store);
  const [app, setApp] = useState<{ App: ComponentType }>();
  const [tries, setTries] = useState(1);
  const [failedTry, setFailedTry] = useState(0);

  const { agreementAccepted, hydrated, offline, user } = state;
  const isDrawn = agreementAccepted !== null;
  const isSignedIn = agreementAccepted === true && hydrated && user !== null;

  // Again when people sign in or are back online: it may have failed before.
  useEffect(() => {
    if (!isDrawn) return;
    const loading = isSignedIn ? loadApp() : firstScreenShown().then(loadApp);
    loading.then(setApp, (error) => {
      // Before, nobody waits for it.
      if (!isSignedIn) return;
      setFailedTry(tries);
      // A script that didn't come is the line's fault.
      if (fieldsOf(error).name !== 'AsyncRequireError') reportError(error);
    });
  }, [isDrawn, isSignedIn, offline, tries]);

  // A layout effect, so that nobody sees the startup screen for a moment.
  useLayoutEffect(() => {
    if (isSignedIn && app) onOpen(app.App);
  }, [isSignedIn, app, onOpen]);

  const tryAgain = () => {
    setTries(tries + 1);
    openNewVersion();
  };

  const [work] = useState(() => {
    const { diagnosticsDelivery, errorReporting } = createTelemetryWork();
    return runWork([diagnosticsDelivery, errorReporting, unsentSignOuts]);
  });
  useEffect(() =>
    work.update({
      ...state,
      path: '/auth',
      params: {},
      navigationReady: false,
      incomingCallId: '',
    }),
  );
  useEffect(() => work.stop, [work]);

  return (
    <ErrorBoundary instead={(retry) => <StartupFailure onRetry={retry} />}>
      <Gates state={state}>
        {() => {
          if (!isSignedIn) {
            return (
              <SafeAreaProvider>
                <AuthScreen />
              </SafeAreaProvider>
            );
          }
          if (failedTry < tries) return <StartupScreen />;
          return <StartupFailure onRetry={tryAgain} />;
        }}
      </Gates>
    </ErrorBoundary>
  );
}
