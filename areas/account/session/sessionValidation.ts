import { createStore, type StoreApi } from 'zustand/vanilla';

import { singleFlight } from '@/base/async';
import { IS_ORVANTA_PRODUCTION } from '@/config/environment';
import { repeatInForeground } from '@/platform/app/repeatInForeground';
import type { VerifiedSession } from '@/server/access';
import { useAppStore } from '@/store/appStore';
import { checkSession, type SessionCheck } from './checkSession';
import { enrollIamDevice } from './iamDevice';
import { refreshSession } from './sessionRefresh';
import { verifiedUser } from './verifiedUser';
import { isStoredSession } from './verifySession';

const retryInterval = 30_000;
const refreshInterval = 60_000;
/** Longer times overflow the platform's timers, which then fire at once. */
const maxTimerDelay = 2_147_483_647;

export interface ValidationState {
  /** The session that was last found to count, and to be this account's. */
  verifiedSession: VerifiedSession | null;
  /** The last validation failed. It is tried again unless recovery is required. */
  validationFailed: boolean;
  /** Only a new verification of the person helps. */
  recoveryRequired: boolean;
  /** Each increment validates anew. */
  revalidationTick: number;
}

export interface ValidationInput {
  isLoaded: boolean;
  isAgreementAccepted: boolean;
  isOffline: boolean;
  userId: string;
  token: string;
}

type End = () => void;

const nothingToEnd: End = () => {};

/** Proves that the stored session counts before anything works online, and keeps it so. */
export interface SessionValidation {
  store: StoreApi<ValidationState>;
  /** The next session, verified before the account changes to it: no moment without access. */
  readonly pendingVerifiedSession: VerifiedSession | null;
  /** Starts a run; end it before the next one begins. */
  validate(input: ValidationInput): End;
  /** Validates anew at the time of expiry. For as long as a session is verified. */
  watchExpiry(expiresAt: string | undefined): End;
  /** Tries again every half minute and at each return to the app. */
  watchRetry(): End;
  /** Renews the session of a development build in time. In production it does nothing. */
  refreshWhileAdmitted(session: VerifiedSession): End;
  revalidate(): void;
  /** The server no longer takes the session. */
  requireRecovery(): void;
}

export function createSessionValidation(): SessionValidation {
  const store = createStore<ValidationState>(() => ({
    verifiedSession: null,
    validationFailed: false,
    recoveryRequired: false,
    revalidationTick: 0,
  }));
  let pendingVerifiedSession: VerifiedSession | null = null;

  const revalidate = () =>
    store.setState(({ revalidationTick }) => ({ revalidationTick: revalidationTick + 1 }));

  function validate(input: ValidationInput): End {
    if (!input.isLoaded || !input.isAgreementAccepted) return nothingToEnd;
    const session = { userId: input.userId.trim(), token: input.token.trim() };
    const pending = pendingVerifiedSession;
    pendingVerifiedSession = null;
    if (pending?.token === session.token && pending.userId === session.userId) {
      store.setState({ verifiedSession: pending, validationFailed: false });
      return nothingToEnd;
    }
    // An account from before there were sessions can only be verified anew.
    const isWithoutSession = !input.isOffline && !session.token && session.userId !== '';
    store.setState({
      verifiedSession: null,
      validationFailed: isWithoutSession,
      recoveryRequired: isWithoutSession,
    });
    if (input.isOffline || !session.token) return nothingToEnd;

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
        // The changed token starts the next run, which validates it.
        return takeSession(check.session.ast, check.session.expiresAt);
      case 'refused':
        store.setState({ validationFailed: true, recoveryRequired: true });
        if (check.isDeviceRevoked) useAppStore.getState().updateUser({ localAccessRevoked: true });
        return undefined;
      case 'unclear':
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
    // It may have expired while the rest was asked.
    if (Date.parse(expiresAt) <= Date.now()) return revalidate();
    const userId = identity.ovUserId;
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
    if (IS_ORVANTA_PRODUCTION) return nothingToEnd;
    let isEnded = false;
    const isCurrent = () => !isEnded && isStoredSession(session);
    const refresh = singleFlight(async () => {
      const refreshed = await refreshSession(session, isCurrent);
      if (!isCurrent()) return;
      if (refreshed.result === 'doubtful') revalidate();
      if (refreshed.result === 'renewed') {
        // In this order: the changed account is admitted by what is verified already.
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
      const timeLeft = Date.parse(expiresAt ?? '') - Date.now();
      if (Number.isNaN(timeLeft)) return nothingToEnd;
      const timer = setTimeout(revalidate, Math.min(Math.max(timeLeft, 0), maxTimerDelay));
      return () => clearTimeout(timer);
    },
    watchRetry: () => repeatInForeground(revalidate, retryInterval),
    refreshWhileAdmitted,
    revalidate,
    requireRecovery: () => store.setState({ verifiedSession: null, recoveryRequired: true }),
  };
}

const takeSession = (apiSessionToken: string, apiSessionExpiresAt: string) =>
  useAppStore.getState().updateUser({ apiSessionToken, apiSessionExpiresAt });
