/*
 * Holds the app back behind a fixed sequence of checks: agreement read, agreement accepted, store
 * loaded, account access restored. Each check returns its own screen, and `children` runs only
 * when all have passed. Retries and acceptance go to `online`; the next screen appears when a
 * changed `state` comes in.
 */
import type { ReactNode } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';

import OrvantaEulaGate from '@/areas/account/screens/agreement/OrvantaEulaGate';
import { online } from '@/areas/account/session/online';
import type { OnlineState } from '@/areas/account/session/onlineState';
import { Button } from '@/ui/Button';
import { StartupFailure, StartupScreen } from './StartupScreen';

interface GatesProps {
  state: OnlineState;
  /** Only called once nothing stands in the way. */
  children: () => ReactNode;
}

/** What has to be read, agreed to or restored before anything else shows. */
export function Gates({ state, children }: GatesProps) {
  // Has to come before the check for a refused agreement: null is falsy too, so people would be
  // asked to agree while the answer is still being read.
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
  if (!state.showRestoreAccess) return children();
  // Busy only while an answer can still come. Offline or after a failed validation the button is
  // free to press again.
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
