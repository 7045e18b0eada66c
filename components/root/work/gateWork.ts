/*
 * Finds out what has to be known before the screens may show: agreement, network, loaded store,
 * navigation and recovery mode. The jobs do not call each other. They write fields such as
 * hydrated, offline and navigationReady to the session's store, and others take the fields of the
 * same names as inputs. From these, one job mirrors the admission into the app store and another
 * takes the launch picture away.
 */
import { Alert } from 'react-native';

import { hasAcceptedCurrentOrvantaEula } from '@/lib/agreement/eula';
import { installNativeAlertBridge } from '@/lib/alerts/alertBus';
import { forgetAccountKeyCheck } from '@/lib/auth/accountKeyMigration';
import { withStartupDeadline } from '@/lib/session/startupSession';
import { launchScreen } from '@/platform/app/launchScreen';
import { isOnline, onOnlineChange } from '@/platform/network/network';
import { isAppStoreLoaded, onAppStoreLoaded, reloadAppStore, useAppStore } from '@/store/appStore';
import type { WorkItem } from './workItem';

/**
 * Both deadlines are in milliseconds: 6 seconds for the agreement, 12 for the store.
 */
const agreementDeadline = 6000;
const hydrationDeadline = 12_000;

/** The function runs with the next picture that the phone draws, unless it is taken back. */
function onNextFrame(run: () => void): () => void {
  const frame = requestAnimationFrame(run);
  return () => cancelAnimationFrame(frame);
}

export const agreementRead: WorkItem = {
  name: 'agreement read',
  inputs: (now) => [now.agreementRetries],
  start(_now, { store }) {
    let isCurrent = true;
    // A retry starts with the old failure cleared. If this read fails too, agreementAccepted keeps
    // its value and only the failure is noted.
    store.setState({ agreementReadFailed: false });
    withStartupDeadline(hasAcceptedCurrentOrvantaEula(), agreementDeadline).then(
      (agreementAccepted) => isCurrent && store.setState({ agreementAccepted }),
      () => isCurrent && store.setState({ agreementReadFailed: true }),
    );
    return () => {
      isCurrent = false;
    };
  },
};

export const networkWatch: WorkItem = {
  name: 'network watch',
  start(_now, { store }) {
    // Guards against a slow first answer: if a change to offline is reported while isOnline is
    // still pending, its older "online" is ignored.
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
  name: 'admission mirror',
  inputs: (now) => [
    now.hydrated,
    now.admitted,
    now.recoveryMode,
    now.recoveryRequired,
    now.offline,
    now.userId,
    now.token,
  ],
  start(now) {
    if (!now.hydrated) return undefined;
    // Recovery mode closes the session for the rest of the app even while admitted is true: user
    // and token are then both written as empty strings.
    const isOpen = now.admitted && !now.recoveryMode;
    useAppStore
      .getState()
      .setOnlineSessionState(
        isOpen ? now.userId : '',
        isOpen ? now.token : '',
        now.recoveryRequired,
        !now.offline,
      );
    return undefined;
  },
};

/** The person asked in Settings to get back online. */
export const recoveryRequest: WorkItem = {
  name: 'recovery request',
  inputs: (now) => [now.onlineRecoveryRequested, now.navigationReady, now.offline, now.token],
  start(now, session) {
    if (!now.onlineRecoveryRequested || !now.navigationReady || now.offline) return undefined;
    // Taken back first, so that the next start of this job finds no request and does not enter
    // recovery mode again.
    useAppStore.getState().requestOnlineRecovery(false);
    session.enterRecoveryMode();
    return undefined;
  },
};

export const hydrationWatch: WorkItem = {
  name: 'store hydration watch',
  inputs: (now) => [now.hydrationRetries],
  start(_now, { store }) {
    let isCurrent = true;
    // Reached from the load listener, the reload and the timer, in whatever order they come. It
    // judges by the store's present state, so a load that ends after the deadline still turns the
    // failure back into success.
    const look = () => {
      if (!isCurrent) return;
      if (isAppStoreLoaded()) store.setState({ hydrated: true, hydrationFailed: false });
      else store.setState({ hydrationFailed: true });
    };
    const stopListening = onAppStoreLoaded(look);
    if (isAppStoreLoaded()) look();
    else void reloadAppStore().then(look);
    // Covers a reload that never settles: without it neither hydrated nor hydrationFailed would be
    // set.
    const timer = setTimeout(look, hydrationDeadline);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
      stopListening();
    };
  },
};

export const navigationReadiness: WorkItem = {
  name: 'navigation readiness',
  inputs: (now) => [now.navigationKey],
  start(now, { store }) {
    // Readiness waits for a frame, and the wait is cancelled if the key changes before it. A lost
    // key takes readiness away at once.
    if (now.navigationKey) return onNextFrame(() => store.setState({ navigationReady: true }));
    store.setState({ navigationReady: false });
    return undefined;
  },
};

export const alertBridge: WorkItem = {
  name: 'alert bridge',
  start() {
    installNativeAlertBridge(Alert);
    return undefined;
  },
};

export const recoveryEnd: WorkItem = {
  name: 'end of recovery mode after a new sign-in',
  inputs: (now) => [now.token, now.recoveryMode],
  start(now, session) {
    // Only a token that differs from the one at the start of recovery counts. With "a" at the
    // start, "a" and an empty token change nothing, while "b" ends recovery mode.
    const isNewSession = now.token !== '' && now.token !== session.tokenAtRecoveryStart;
    if (now.recoveryMode && isNewSession) {
      session.leaveRecoveryMode();
      forgetAccountKeyCheck();
    }
    return undefined;
  },
};

export const launchScreenDismissal: WorkItem = {
  name: 'launch screen dismissal',
  inputs: (now) => [
    now.agreementAccepted,
    now.hydrated,
    now.navigationReady,
    now.showRestoreAccess,
  ],
  start(now) {
    // A gate is drawn without navigation, so it may replace the launch picture by itself. With the
    // agreement accepted, the store loaded and no restore access, the picture stays until
    // navigationReady.
    const isGateShown = now.agreementAccepted !== true || !now.hydrated || now.showRestoreAccess;
    return isGateShown || now.navigationReady ? onNextFrame(launchScreen.dismiss) : undefined;
  },
};
