/*
 * Combines the findings about the phone, the session's validation and the signed-in user into one
 * state, and runs the jobs that act on it. Each change leads to `refresh`, which computes the
 * state anew, publishes the access and hands the state to the jobs; they report back through
 * `note`, which closes the circle. `start` subscribes to the stores, and the function it returns
 * ends the subscriptions and the jobs.
 */
import { createStore } from 'zustand/vanilla';
import { shallow } from 'zustand/vanilla/shallow';

import { canOpenNativeAccount, canUseOnlineSession, type VerifiedSession } from '@/server/access';
import { isAppStoreLoaded, useAppStore } from '@/store/appStore';
import { runWork } from '../work/workItem';
import { onlineJobs } from './onlineJobs';
import type { Findings, OnlineState } from './onlineState';
import { createSessionValidation, type ValidationState } from './sessionValidation';

function describe(
  findings: Findings,
  validation: ValidationState,
  pending: VerifiedSession | null,
): OnlineState {
  const { user, onlineRecoveryRequested } = useAppStore.getState();
  const { hydrated, offline, recoveryMode } = findings;
  const isAgreed = findings.agreementAccepted === true;
  // Asked of the verified session and of the pending one. Either is enough for admission, so
  // access needn't lapse while a session is being replaced.
  const isVerified = (session: VerifiedSession | null) =>
    canUseOnlineSession(user, session, !offline);
  const accountOpenable = canOpenNativeAccount(user, hydrated, isAgreed);
  return {
    ...findings,
    ...validation,
    recoveryRequested: onlineRecoveryRequested,
    user,
    userId: user?.ovUserId?.trim() ?? '',
    token: user?.apiSessionToken?.trim() ?? '',
    accountOpenable,
    admitted:
      hydrated && isAgreed && (isVerified(validation.verifiedSession) || isVerified(pending)),
    showRestoreAccess: hydrated && Boolean(user?.ovUserId) && !accountOpenable && !recoveryMode,
  };
}

/**
 * Knows whether the app may work online. It watches the network, the agreement, the store and the
 * session by itself, without any screen. Other parts ask `hasOnlineAccess` or `useOnlineAccess`.
 */
export function createOnline() {
  const validation = createSessionValidation();
  let findings: Findings = {
    agreementAccepted: null,
    agreementReadFailed: false,
    agreementRetries: 0,
    hydrated: isAppStoreLoaded(),
    hydrationFailed: false,
    hydrationRetries: 0,
    offline: false,
    recoveryMode: false,
  };
  const look = () =>
    describe(findings, validation.store.getState(), validation.pendingVerifiedSession);
  const store = createStore(look);
  let tokenAtRecoveryStart = '';

  const online = {
    store,
    validation,

    start(): () => void {
      // Subscribes before the first refresh, because the jobs started by it may change the stores
      // at once.
      const ends = [useAppStore.subscribe(refresh), validation.store.subscribe(refresh)];
      refresh();
      return () => {
        for (const end of ends) end();
        work.stop();
      };
    },

    note(found: Partial<Findings>): void {
      findings = { ...findings, ...found };
      refresh();
    },

    /** Recovery ends with a token that differs from this one. */
    enterRecoveryMode(tokenAtStart = store.getState().token): void {
      tokenAtRecoveryStart = tokenAtStart;
      online.note({ recoveryMode: true });
    },
    leaveRecoveryMode: () => online.note({ recoveryMode: false }),
    // An empty token is no sign-in. If recovery began with "first", then "first" and an empty
    // token give false and "second" gives true.
    hasNewSession: () => !['', tokenAtRecoveryStart].includes(store.getState().token),

    retryAgreement: () =>
      online.note({ agreementReadFailed: false, agreementRetries: findings.agreementRetries + 1 }),
    retryHydration: () =>
      online.note({
        hydrated: isAppStoreLoaded(),
        hydrationFailed: false,
        hydrationRetries: findings.hydrationRetries + 1,
      }),
  };

  // Comes after `online`, whose methods the jobs need. `start` and `refresh` use `work` only when
  // they are called, so neither may run before this line.
  const work = runWork(onlineJobs(online));

  function refresh(): void {
    const now = look();
    if (!shallow(now, store.getState())) store.setState(now, true);
    publish(store.getState());
    // Reads the store again instead of using `now`: publishing writes to the app store, which can
    // cause a nested refresh that makes `now` outdated.
    work.update(store.getState());
  }

  return online;
}

export type Online = ReturnType<typeof createOnline>;

/** Stores the result where `hasOnlineAccess` reads it. */
function publish(now: OnlineState): void {
  // Until the app store is loaded, nothing is written into it.
  if (!now.hydrated) return;
  // Recovery mode closes access even for an admitted session; an empty user and token stand for
  // closed.
  const isOpen = now.admitted && !now.recoveryMode;
  useAppStore
    .getState()
    .setOnlineSessionState(
      isOpen ? now.userId : '',
      isOpen ? now.token : '',
      now.recoveryRequired,
      !now.offline,
      now.isOpenElsewhere,
    );
}

export const online = createOnline();
