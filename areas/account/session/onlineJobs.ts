/*
 * Lists the background jobs behind the online state: they read the agreement, watch the network
 * and the store's loading, validate the session and handle recovery. The `inputs` of a job are the
 * values it depends on, or false while it has nothing to do, and `start` does the work and may
 * return a function that ends it. Results go back through `note`, the recovery functions or the
 * validation, and the changed state then decides which jobs run next.
 */
import { isOnline, onOnlineChange } from '@/platform/network/network';
import { isAppStoreLoaded, onAppStoreLoaded, reloadAppStore, useAppStore } from '@/store/appStore';
import { hasAcceptedCurrentOrvantaEula } from '../agreement/eula';
import { forgetAccountKeyCheck } from '../signIn/accountKeyMigration';
import { perSession, type WorkItem } from '../work/workItem';
import type { Findings, OnlineState } from './onlineState';
import type { SessionValidation } from './sessionValidation';
import { withStartupDeadline } from './startupSession';

const agreementDeadline = 6000;
const hydrationDeadline = 12_000;

type OnlineJob = WorkItem<OnlineState>;

/** What the jobs need of `online`. */
interface OnlineControls {
  validation: SessionValidation;
  note: (found: Partial<Findings>) => void;
  enterRecoveryMode: () => void;
  leaveRecoveryMode: () => void;
  hasNewSession: () => boolean;
}

/** What `online` does by itself, in starting order. */
export const onlineJobs = ({ note, validation, ...online }: OnlineControls): OnlineJob[] => {
  const agreementRead: OnlineJob = {
    inputs: (now) => [now.agreementRetries],
    start(_now, isCurrent) {
      // A failed or late read only sets `agreementReadFailed`. It leaves `agreementAccepted` as it
      // was, so it isn't mistaken for a refusal.
      withStartupDeadline(hasAcceptedCurrentOrvantaEula(), agreementDeadline).then(
        (agreementAccepted) => isCurrent() && note({ agreementAccepted }),
        () => isCurrent() && note({ agreementReadFailed: true }),
      );
    },
  };

  const networkWatch: OnlineJob = {
    start() {
      // A change that is reported while the first question is still open is newer than its answer,
      // which is then ignored.
      let hasChanged = false;
      // Only changes are reported: a phone that starts without a network would count as online.
      isOnline().then(
        (isOnlineNow) => hasChanged || note({ offline: !isOnlineNow }),
        () => {},
      );
      return onOnlineChange((isOnlineNow) => {
        hasChanged = true;
        note({ offline: !isOnlineNow });
      });
    },
  };

  const hydrationWatch: OnlineJob = {
    inputs: (now) => [now.hydrationRetries],
    start(_now, isCurrent) {
      // Called when the store reports loading, when a reload ends and at the deadline. The
      // listener stays after a failure, so a store that loads late still clears it.
      const look = () => {
        if (!isCurrent()) return;
        const hydrated = isAppStoreLoaded();
        note(hydrated ? { hydrated, hydrationFailed: false } : { hydrationFailed: true });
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

  const sessionValidation: OnlineJob = {
    // The tick lets the same session be validated again: raising it changes the inputs although
    // user and token are the same.
    inputs: (now) => [
      now.hydrated,
      now.agreementAccepted,
      now.offline,
      now.userId,
      now.token,
      now.revalidationTick,
    ],
    start: (now) =>
      validation.validate({
        isLoaded: now.hydrated,
        isAgreementAccepted: now.agreementAccepted === true,
        isOffline: now.offline,
        userId: now.userId,
        token: now.token,
      }),
  };

  /** Only development builds can renew their session. */
  const developmentSessionRefresh: OnlineJob = {
    inputs: perSession,
    start: ({ userId, token }) => validation.refreshWhileAdmitted({ userId, token }),
  };

  const expiryRevalidation: OnlineJob = {
    // The expiry is an input, so a later date from the server or a renewal replaces the running
    // watch.
    inputs: (now) =>
      now.verifiedSession !== null &&
      !now.offline &&
      !now.recoveryMode && [now.verifiedSession, now.user?.apiSessionExpiresAt],
    start: ({ user }) => validation.watchExpiry(user?.apiSessionExpiresAt),
  };

  const validationRetry: OnlineJob = {
    inputs(now) {
      // Asking again is pointless in these cases: a new sign-in or the network is needed first, or
      // access is already there.
      const isHelpless = now.recoveryRequired || now.recoveryMode || now.offline || now.admitted;
      return (
        now.hydrated && now.validationFailed && !isHelpless && now.userId !== '' && [now.userId]
      );
    },
    start: () => validation.watchRetry(),
  };

  const recoveryRequest: OnlineJob = {
    // The empty list means that nothing but the condition matters. A request made offline waits
    // for the network.
    inputs: (now) => now.recoveryRequested && !now.offline && [],
    start() {
      // Clearing the request makes the condition false again, so that a later request can start
      // this job once more.
      useAppStore.getState().requestOnlineRecovery(false);
      online.enterRecoveryMode();
    },
  };

  /** A new sign-in has verified the account. */
  const recoveryEnd: OnlineJob = {
    inputs: (now) => now.recoveryMode && [now.token],
    start() {
      // The job also runs when recovery begins, still with the old token, and must not end it
      // then.
      if (!online.hasNewSession()) return;
      online.leaveRecoveryMode();
      forgetAccountKeyCheck();
    },
  };

  return [
    agreementRead,
    networkWatch,
    recoveryRequest,
    hydrationWatch,
    sessionValidation,
    developmentSessionRefresh,
    expiryRevalidation,
    validationRetry,
    recoveryEnd,
  ];
};
