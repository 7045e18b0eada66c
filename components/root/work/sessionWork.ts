/*
 * Decides when the session's validation has to act, and leaves the acting to the validation
 * object. Each job picks the inputs that should restart it, checks its conditions and returns the
 * end that validation gives back. Validation itself, renewal, expiry and retry thus share one
 * object and no state of their own.
 */
import type { WorkItem } from './workItem';

export const sessionValidation: WorkItem = {
  name: 'session validation',
  inputs: (now) => [
    now.hydrated,
    now.agreementAccepted,
    now.offline,
    now.userId,
    now.token,
    now.revalidationTick,
  ],
  // Nothing is filtered here: validate also gets an empty user or token and an offline phone.
  // revalidationTick is not passed on; a change of it simply makes the job start again.
  start: (now, { validation }) =>
    validation.validate({
      isLoaded: now.hydrated,
      isAgreementAccepted: now.agreementAccepted === true,
      isOffline: now.offline,
      userId: now.userId,
      token: now.token,
    }),
};

/** Only development builds renew their session by themselves. */
export const developmentSessionRefresh: WorkItem = {
  name: 'development session refresh',
  inputs: (now) => [now.admitted, now.userId, now.token],
  start: (now, { validation }) =>
    now.admitted && now.userId && now.token
      ? validation.refreshWhileAdmitted({ userId: now.userId, token: now.token })
      : undefined,
};

export const expiryRevalidation: WorkItem = {
  name: 're-validation at expiry',
  inputs: (now) => [
    now.verifiedSession,
    now.offline,
    now.recoveryMode,
    now.user?.apiSessionExpiresAt,
  ],
  start: (now, { validation }) =>
    now.verifiedSession && !now.offline && !now.recoveryMode
      ? validation.watchExpiry(now.user?.apiSessionExpiresAt)
      : undefined,
};

export const validationRetry: WorkItem = {
  name: 'validation retry',
  inputs: (now) => [
    now.hydrated,
    now.userId,
    now.admitted,
    now.offline,
    now.validationFailed,
    now.recoveryRequired,
    now.recoveryMode,
  ],
  start: (now, { validation }) => {
    // In these four states a retry has no use or no chance. A failed validation while offline, for
    // example, is not watched until the network is back.
    const isHelpless = now.recoveryRequired || now.recoveryMode || now.offline || now.admitted;
    return now.hydrated && now.userId && now.validationFailed && !isHelpless
      ? validation.watchRetry()
      : undefined;
  },
};
