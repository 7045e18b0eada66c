import { Alert } from 'react-native';

import { hasAcceptedCurrentOrvantaEula } from '@/areas/account/agreement/eula';
import { withStartupDeadline } from '@/areas/account/session/startupSession';
import { forgetAccountKeyCheck } from '@/areas/account/signIn/accountKeyMigration';
import { installNativeAlertBridge } from '@/base/alerts/alertBus';
import { launchScreen } from '@/platform/app/launchScreen';
import { isOnline, onOnlineChange } from '@/platform/network/network';
import { isAppStoreLoaded, onAppStoreLoaded, reloadAppStore, useAppStore } from '@/store/appStore';
import type { WorkItem } from './workItem';

const agreementDeadline = 6000;
const hydrationDeadline = 12_000;

/** The function runs with the next picture that the phone draws, unless it is taken back. */
function onNextFrame(run: () => void): () => void {
  const frame = requestAnimationFrame(run);
  return () => cancelAnimationFrame(frame);
}

export const agreementRead: WorkItem = {
  inputs: (now) => [now.agreementRetries],
  start(_now, { store }, isCurrent) {
    store.setState({ agreementReadFailed: false });
    withStartupDeadline(hasAcceptedCurrentOrvantaEula(), agreementDeadline).then(
      (agreementAccepted) => isCurrent() && store.setState({ agreementAccepted }),
      () => isCurrent() && store.setState({ agreementReadFailed: true }),
    );
  },
};

export const networkWatch: WorkItem = {
  start(_now, { store }) {
    let hasChanged = false;
    // Only changes are reported: a phone that starts without a network would count as online.
    isOnline().then(
      (isOnlineNow) => hasChanged || store.setState({ offline: !isOnlineNow }),
      () => {},
    );
    return onOnlineChange((isOnlineNow) => {
      hasChanged = true;
      store.setState({ offline: !isOnlineNow });
    });
  },
};

/** Every other part of the app reads from the store whether it may work online. */
export const admissionMirror: WorkItem = {
  inputs: (now) =>
    now.hydrated && [
      now.admitted,
      now.recoveryMode,
      now.recoveryRequired,
      now.offline,
      now.userId,
      now.token,
    ],
  start(now) {
    const isOpen = now.admitted && !now.recoveryMode;
    useAppStore
      .getState()
      .setOnlineSessionState(
        isOpen ? now.userId : '',
        isOpen ? now.token : '',
        now.recoveryRequired,
        !now.offline,
      );
  },
};

/** The person asked in Settings to get back online. */
export const recoveryRequest: WorkItem = {
  inputs: (now) =>
    now.onlineRecoveryRequested && now.navigationReady && !now.offline && [now.token],
  start(_now, session) {
    useAppStore.getState().requestOnlineRecovery(false);
    session.enterRecoveryMode();
  },
};

export const hydrationWatch: WorkItem = {
  inputs: (now) => [now.hydrationRetries],
  start(_now, { store }, isCurrent) {
    const look = () => {
      if (!isCurrent()) return;
      if (isAppStoreLoaded()) store.setState({ hydrated: true, hydrationFailed: false });
      else store.setState({ hydrationFailed: true });
    };
    const stopListening = onAppStoreLoaded(look);
    if (isAppStoreLoaded()) look();
    else void reloadAppStore().then(look);
    const timer = setTimeout(look, hydrationDeadline);
    return () => {
      clearTimeout(timer);
      stopListening();
    };
  },
};

export const navigationReadiness: WorkItem = {
  inputs: (now) => [now.navigationKey],
  start(now, { store }) {
    if (now.navigationKey) return onNextFrame(() => store.setState({ navigationReady: true }));
    store.setState({ navigationReady: false });
  },
};

export const alertBridge: WorkItem = {
  start: () => installNativeAlertBridge(Alert),
};

/** A new sign-in has verified the account. */
export const recoveryEnd: WorkItem = {
  inputs: (now) => now.recoveryMode && now.token !== '' && [now.token],
  start(now, session) {
    if (now.token === session.tokenAtRecoveryStart) return;
    session.leaveRecoveryMode();
    forgetAccountKeyCheck();
  },
};

export const launchScreenDismissal: WorkItem = {
  inputs: (now) => [
    now.agreementAccepted,
    now.hydrated,
    now.navigationReady,
    now.showRestoreAccess,
  ],
  start(now) {
    const isGateShown = now.agreementAccepted !== true || !now.hydrated || now.showRestoreAccess;
    return isGateShown || now.navigationReady ? onNextFrame(launchScreen.dismiss) : undefined;
  },
};
