/*
 * Defines the states of a module's installation and builds the frozen snapshots that describe it.
 * Whatever the installer sends passes through here: its state is checked against the known ones,
 * and its other fields are converted one by one.
 */
import { fieldsOf, numberOf } from '@/base/fields';

export const MODULE_INSTALLATION_STATES = Object.freeze({
  NOT_INSTALLED: 'not-installed',
  INSTALL_REQUESTED: 'install-requested',
  DOWNLOADING: 'downloading',
  INSTALLING: 'installing',
  INSTALLED: 'installed',
  UPDATE_AVAILABLE: 'update-available',
  /**
   * The installation failed, or the installed module needs a repair: see the registry's
   * `installed`.
   */
  INSTALL_FAILED: 'install-failed',
  REMOVING: 'removing',
});

/**
 * Derived from the values above, as is the list for the runtime check, so a new state joins both
 * at once.
 */
export type ModuleInstallationState =
  (typeof MODULE_INSTALLATION_STATES)[keyof typeof MODULE_INSTALLATION_STATES];

/** The last state that the installer has reported. */
export interface ModuleInstallationSnapshot {
  readonly moduleId: string;
  readonly featureName: string;
  readonly state: ModuleInstallationState;
  /**
   * Needed to cancel an installation; 0 stands for none.
   */
  readonly sessionId: number;
  readonly bytesDownloaded: number;
  /**
   * While this is 0, no percentage can be shown.
   */
  readonly totalBytes: number;
  readonly errorCode: number;
  readonly errorMessage: string;
  /** The installed package contains every module. */
  readonly bundledInApk: boolean;
}

const states: readonly unknown[] = Object.values(MODULE_INSTALLATION_STATES);

/** Unknown states count as not installed. */
export const readInstallationState = (text: unknown): ModuleInstallationState =>
  states.includes(text) ? (text as ModuleInstallationState) : 'not-installed';

export function makeSnapshot(
  moduleId: string,
  featureName: string,
  state: ModuleInstallationState,
  extra: unknown = {},
): ModuleInstallationSnapshot {
  // `extra` may be an event, an answer or an earlier snapshot. Its own `state`, `moduleId` and
  // `featureName` are ignored in favour of the arguments, so spreading an old snapshot into it
  // can't bring back an old state.
  const fields = fieldsOf(extra);
  // Frozen because the cache and the listeners share the same object.
  return Object.freeze({
    moduleId,
    featureName,
    state,
    sessionId: numberOf(fields.sessionId),
    bytesDownloaded: numberOf(fields.bytesDownloaded),
    totalBytes: numberOf(fields.totalBytes),
    errorCode: numberOf(fields.errorCode),
    errorMessage: String(fields.errorMessage ?? ''),
    bundledInApk: fields.bundledInApk === true,
  });
}
