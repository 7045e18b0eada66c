/*
 * Ties session checks to changes in the root snapshot: a full validation, a refresh, an expiry
 * watch and a retry watch, which the session's validation object carries out. The inputs of an
 * item decide when it runs, and start hands over the values it needs.
 */
import { perSession, type WorkItem } from './workItem';

export const sessionValidation: WorkItem = {
  // revalidationTick isn't passed to validate: a new value just makes the validation run again.
  inputs: (now) => [
    now.hydrated,
    now.agreementAccepted,
    now.offline,
    now.userId,
    now.token,
    now.revalidationTick,
  ],
  start: (now, { validation }) =>
    validation.validate({
      isLoaded: now.hydrated,
      isAgreementAccepted: now.agreementAccepted === true,
      isOffline: now.offline,
      userId: now.userId,
      token: now.token,
    }),
};

/** Only development builds can renew their session. */
export const developmentSessionRefresh: WorkItem = {
  inputs: perSession,
  start: ({ userId, token }, { validation }) => validation.refreshWhileAdmitted({ userId, token }),
};

export const expiryRevalidation: WorkItem = {
  // The expiry time is an input, so a changed one replaces the watch on the old one.
  inputs: (now) =>
    now.verifiedSession !== null &&
    !now.offline &&
    !now.recoveryMode && [now.verifiedSession, now.user?.apiSessionExpiresAt],
  start: ({ user }, { validation }) => validation.watchExpiry(user?.apiSessionExpiresAt),
};

export const validationRetry: WorkItem = {
  inputs(now) {
    const isHelpless = now.recoveryRequired || now.recoveryMode || now.offline || now.admitted;
    return now.hydrated && now.validationFailed && !isHelpless && now.userId !== '' && [now.userId];
  },
  start: (_now, { validation }) => validation.watchRetry(),
};
