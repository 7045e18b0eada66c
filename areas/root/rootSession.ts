import { createStore } from 'zustand/vanilla';

import {
  createSessionValidation,
  type ValidationState,
} from '@/areas/account/session/sessionValidation';
import { canOpenNativeAccount, canUseOnlineSession, type VerifiedSession } from '@/server/access';
import { isAppStoreLoaded, type SessionUser, useAppStore } from '@/store/appStore';

interface RootState {
  /** Null until it was read from the phone. */
  agreementAccepted: boolean | null;
  agreementReadFailed: boolean;
  agreementRetries: number;
  /** The app's store is loaded. */
  hydrated: boolean;
  hydrationFailed: boolean;
  hydrationRetries: number;
  offline: boolean;
  navigationReady: boolean;
  /** Only sign-in is accessible: the account has to be verified again. */
  recoveryMode: boolean;
}

/** The state that the root layout shares with its work. */
export function createRootSession() {
  const store = createStore<RootState>(() => ({
    agreementAccepted: null,
    agreementReadFailed: false,
    agreementRetries: 0,
    hydrated: isAppStoreLoaded(),
    hydrationFailed: false,
    hydrationRetries: 0,
    offline: false,
    navigationReady: false,
    recoveryMode: false,
  }));
  const currentToken = () => useAppStore.getState().user?.apiSessionToken?.trim() ?? '';

  return {
    store,
    validation: createSessionValidation(),
    /** Recovery ends with a token that differs from this one. */
    tokenAtRecoveryStart: currentToken(),

    enterRecoveryMode(tokenAtStart = currentToken()) {
      this.tokenAtRecoveryStart = tokenAtStart;
      store.setState({ recoveryMode: true });
    },
    leaveRecoveryMode() {
      store.setState({ recoveryMode: false });
    },
    retryAgreement() {
      const { agreementRetries } = store.getState();
      store.setState({ agreementReadFailed: false, agreementRetries: agreementRetries + 1 });
    },
    retryHydration() {
      const { hydrationRetries } = store.getState();
      store.setState({
        hydrated: isAppStoreLoaded(),
        hydrationFailed: false,
        hydrationRetries: hydrationRetries + 1,
      });
    },
  };
}

export type RootSession = ReturnType<typeof createRootSession>;

interface Sources {
  root: RootState;
  validation: ValidationState;
  pendingVerifiedSession: VerifiedSession | null;
  user: SessionUser | null;
  onlineRecoveryRequested: boolean;
  incomingCallId: string;
  /** The path including route groups, such as "/(tabs)/comms". */
  path: string;
  navigationKey: string;
}

/** Combines everything that decides what is shown and what works. */
export function describeRoot(sources: Sources) {
  const { root, validation, user, pendingVerifiedSession, ...others } = sources;
  const isAgreed = root.agreementAccepted === true;
  const isVerified = (session: VerifiedSession | null) =>
    canUseOnlineSession(user, session, !root.offline);
  const accountOpenable = canOpenNativeAccount(user, root.hydrated, isAgreed);
  return {
    ...others,
    ...root,
    ...validation,
    user,
    userId: user?.ovUserId?.trim() ?? '',
    token: user?.apiSessionToken?.trim() ?? '',
    accountOpenable,
    /** Signed in with a valid session: online work is allowed. */
    admitted:
      root.hydrated &&
      isAgreed &&
      (isVerified(validation.verifiedSession) || isVerified(pendingVerifiedSession)),
    showRestoreAccess:
      root.hydrated && Boolean(user?.ovUserId) && !accountOpenable && !root.recoveryMode,
  };
}

export type RootSnapshot = ReturnType<typeof describeRoot>;
