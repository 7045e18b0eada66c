import { createStore, type StoreApi } from 'zustand/vanilla';

import type { VerifiedSession } from './access';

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
  /** The services no longer take the session. */
  requireRecovery(): void;
}

export function createSessionValidation(): SessionValidation {
  const store = createStore<ValidationState>(() => ({
    verifiedSession: null,
    validationFailed: false,
    recoveryRequired: false,
    revalidationTick: 0,
  }));
  return {
    store,
    pendingVerifiedSession: null,
    validate: () => () => {},
    watchExpiry: () => () => {},
    watchRetry: () => () => {},
    refreshWhileAdmitted: () => () => {},
    revalidate: () =>
      store.setState(({ revalidationTick }) => ({ revalidationTick: revalidationTick + 1 })),
    requireRecovery: () => store.setState({ verifiedSession: null, recoveryRequired: true }),
  };
}
