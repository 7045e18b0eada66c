import type { SessionUser } from '@/store/appStore';
import type { ValidationState } from './sessionValidation';

/** What was found out since the start. */
export interface Findings {
  /** Null until it was read from the phone. */
  agreementAccepted: boolean | null;
  agreementReadFailed: boolean;
  agreementRetries: number;
  /** The app's store is loaded. */
  hydrated: boolean;
  hydrationFailed: boolean;
  hydrationRetries: number;
  offline: boolean;
  /** Only sign-in is accessible: the account has to be verified again. */
  recoveryMode: boolean;
}

/** Everything that decides whether the account can be opened and may work online. */
export interface OnlineState extends Findings, ValidationState {
  /** The person asked in Settings to restore online access. */
  recoveryRequested: boolean;
  user: SessionUser | null;
  userId: string;
  token: string;
  accountOpenable: boolean;
  /** Signed in with a valid session: online work is allowed. */
  admitted: boolean;
  showRestoreAccess: boolean;
}
