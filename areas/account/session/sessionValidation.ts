import { createStore, type StoreApi } from 'zustand/vanilla';

import { singleFlight } from '@/base/async';
import { IS_ORVANTA_PRODUCTION } from '@/config/environment';
import { isInForeground } from '@/platform/app/appState';
import { repeatInForeground } from '@/platform/app/repeatInForeground';
import type { VerifiedSession } from '@/server/access';
import { serverNow } from '@/server/clock';
import { useAppStore } from '@/store/appStore';
import { checkSession, type SessionCheck } from './checkSession';
import { enrollIamDevice } from './iamDevice';
import { refreshSession } from './sessionRefresh';
import { verifiedUser } from './verifiedUser';
import { isStoredSession } from './verifySession';

const retryInterval = 30_000;
/** Milliseconds to wait after the first failures in a row: one lost answer isn't an absence. */
const quickRetries = [1000, 3000, 10_000];
const refreshInterval = 60_000;
/** Longer delays overflow the timer, which then fires at once. */
const maxTimerDelay = 2_147_483_647;

export interface ValidationState {
  /** The last session that was found valid for this account. */
  verifiedSession: VerifiedSession | null;
  /** The last validation failed. It is retried unless recovery is required. */
  validationFailed: boolean;
  /** The person has to verify the account again. */
  recoveryRequired: boolean;
  /** That is because somebody has signed in to the account on another phone. */
  isOpenElsewhere: boolean;
  /** Increase it to validate again. */
  revalidationTick: number;
}

interface ValidationInput {
  isLoaded: boolean;
  isAgreementAccepted: boolean;
  isOffline: boolean;
  userId: string;
  token: string;
}

type End = () => void;

const noop: End = () => {};

/** Validates the stored session before anything works online, and keeps it valid. */
export interface SessionValidation {
  store: StoreApi<ValidationState>;
  /**
   * A renewed session, verified before the account changes to it, so that access is never
   * interrupted.
   */
  readonly pendingVerifiedSession: VerifiedSession | null;
  /** Call the returned function before the next run. */
  validate(input: ValidationInput): End;
  /** Validates again when the session expires. */
  watchExpiry(expiresAt: string | undefined): End;
  /**
   * Validates again soon after the first failures, then every half minute and whenever the app comes
   * to the front.
   */
  watchRetry(): End;
  /** Renews a development build's session before it expires. Does nothing in production. */
  refreshWhileAdmitted(session: VerifiedSession): End;
  revalidate(): void;
  /** Call it when the server refuses the session. */
  requireRecovery(): void;
}

export function createSessionValidation(): SessionValidation {
  const store = createStore<ValidationState>(() => ({
    verifiedSession: null,
    validationFailed: false,
    recoveryRequired: false,
    isOpenElsewhere: false,
    revalidationTick: 0,
  }));
  let pendingVerifiedSession: VerifiedSession | null = null;
  let failures = 0;

  const revalidate = () =>
    store.setState(({ revalidationTick }) => ({ revalidationTick: revalidationTick + 1 }));

  function validate(input: ValidationInput): End {
    if (!input.isLoaded || !input.isAgreementAccepted) return noop;
    const session = { userId: input.userId.trim(), token: input.token.trim() };
    const pending = pendingVerifiedSession;
    pendingVerifiedSession = null;
    if (pending?.token === session.token && pending.userId === session.userId) {
      store.setState({ verifiedSession: pending, validationFailed: false });
      return noop;
    }
    // Accounts from before there were sessions have to be verified again.
    const isWithoutSession = !input.isOffline && !session.token && session.userId !== '';
    store.setState({
      verifiedSession: null,
      validationFailed: isWithoutSession,
      recoveryRequired: isWithoutSession,
      isOpenElsewhere: false,
    });
    if (input.isOffline || !session.token) return noop;

    let isEnded = false;
    const isCurrent = () => !isEnded && isStoredSession(session);
    void checkSession(session, isCurrent).then((check) => {
      if (isCurrent()) apply(session, check);
    });
    return () => {
      isEnded = true;
    };
  }

  function apply(session: VerifiedSession, check: SessionCheck): void {
    switch (check.result) {
      case 'verified':
        return admit(session, check);
      case 'renewed':
        // The changed token starts the next validation.
        return takeSession(check.session.ast, check.session.expiresAt);
      case 'refused':
        store.setState({
          validationFailed: true,
          recoveryRequired: true,
          isOpenElsewhere: check.isOpenElsewhere,
        });
        if (check.isDeviceRevoked) useAppStore.getState().updateUser({ localAccessRevoked: true });
        return undefined;
      case 'unclear':
        failures += 1;
        return store.setState({ validationFailed: true });
      case 'outdated':
        return undefined;
    }
  }

  function admit(
    { token }: VerifiedSession,
    { identity, expiresAt, iamStatus }: Extract<SessionCheck, { result: 'verified' }>,
  ): void {
    const { user, setUser } = useAppStore.getState();
    if (!user) return;
    // It may have expired during the other requests.
    if (Date.parse(expiresAt) <= serverNow()) return revalidate();
    const userId = identity.ovUserId;
    failures = 0;
    store.setState({ verifiedSession: { userId, token } });
    setUser(verifiedUser(user, identity, expiresAt));
    if (iamStatus) {
      enrollIamDevice(userId, token, iamStatus).catch(() => {
        console.warn(
          '[IAM] Device enrollment requires fresh verified authentication or is temporarily unavailable.',
        );
      });
    }
  }

  function refreshWhileAdmitted(session: VerifiedSession): End {
    if (IS_ORVANTA_PRODUCTION) return noop;
    let isEnded = false;
    const isCurrent = () => !isEnded && isStoredSession(session);
    const refresh = singleFlight(async () => {
      const refreshed = await refreshSession(session, isCurrent);
      if (!isCurrent()) return;
      if (refreshed.result === 'doubtful') revalidate();
      if (refreshed.result === 'renewed') {
        // In this order: the next validation then finds the session already verified.
        pendingVerifiedSession = refreshed.session;
        takeSession(refreshed.session.token, refreshed.expiresAt);
      }
    });
    const stopRepeating = repeatInForeground(() => {
      if (isCurrent()) void refresh();
    }, refreshInterval);
    return () => {
      isEnded = true;
      stopRepeating();
    };
  }

  return {
    store,
    get pendingVerifiedSession() {
      return pendingVerifiedSession;
    },
    validate,
    watchExpiry(expiresAt) {
      const timeLeft = Date.parse(expiresAt ?? '') - serverNow();
      if (Number.isNaN(timeLeft)) return noop;
      const timer = setTimeout(revalidate, Math.min(Math.max(timeLeft, 0), maxTimerDelay));
      return () => clearTimeout(timer);
    },
    watchRetry() {
      const stopRepeating = repeatInForeground(revalidate, retryInterval);
      const pause = quickRetries[failures - 1];
      const timer = pause && setTimeout(() => isInForeground() && revalidate(), pause);
      return () => {
        stopRepeating();
        clearTimeout(timer);
      };
    },
    refreshWhileAdmitted,
    revalidate,
    requireRecovery: () => store.setState({ verifiedSession: null, recoveryRequired: true }),
  };
}

const takeSession = (apiSessionToken: string, apiSessionExpiresAt: string) =>
  useAppStore.getState().updateUser({ apiSessionToken, apiSessionExpiresAt });
