/*
 * Builds the frozen record of a module, either from stored data or from an installer's report.
 * Both ways take the names and the available version from the catalogue, so old copies in storage
 * are ignored. A report replaces status, progress and error outright, while the installed version
 * and the times come from the previous record unless the new state changes them.
 */
import { fieldsOf, numberOf } from '@/base/fields';
import {
  type ModuleInstallationSnapshot,
  type ModuleInstallationState,
  readInstallationState,
} from './installationSnapshot';
import { featureNameOf, type ServiceModuleDefinition } from './serviceModules';

/** What the app stores about a module. */
export interface ModuleRegistryRecord {
  readonly moduleId: string;
  readonly moduleName: string;
  readonly featureName: string;
  readonly installed: boolean;
  /** The app's version of the module when it was installed or last updated. */
  readonly installedVersion: string | null;
  readonly availableVersion: string;
  readonly installationTimestamp: string | null;
  readonly lastUpdate: string | null;
  readonly currentStatus: ModuleInstallationState;
  readonly sessionId: number;
  readonly bytesDownloaded: number;
  readonly totalBytes: number;
  /** 0: none, -1: an error without a code, -2: needs a repair; others are Google Play's. */
  readonly errorCode: number;
  readonly errorMessage: string;
}

const textOrNull = (value: unknown) => (typeof value === 'string' ? value : null);

/** Missing or invalid records count as never installed. */
export function readModuleRecord(
  module: ServiceModuleDefinition,
  stored: unknown,
): ModuleRegistryRecord {
  const fields = fieldsOf(stored);
  // Each field is checked by itself, so one bad value costs only that field. `installed` needs a
  // real true: 1 or 'true' count as false.
  return Object.freeze({
    ...catalogueFields(module),
    installed: fields.installed === true,
    installedVersion: textOrNull(fields.installedVersion),
    installationTimestamp: textOrNull(fields.installationTimestamp),
    lastUpdate: textOrNull(fields.lastUpdate),
    currentStatus: readInstallationState(fields.currentStatus),
    sessionId: numberOf(fields.sessionId),
    bytesDownloaded: numberOf(fields.bytesDownloaded),
    totalBytes: numberOf(fields.totalBytes),
    errorCode: numberOf(fields.errorCode),
    errorMessage: textOrNull(fields.errorMessage) ?? '',
  });
}

const catalogueFields = (module: ServiceModuleDefinition) => ({
  moduleId: module.id,
  moduleName: module.name,
  featureName: featureNameOf(module),
  availableVersion: module.version,
});

/** The record after a new report of the installer. */
export function fromSnapshot(
  module: ServiceModuleDefinition,
  snapshot: ModuleInstallationSnapshot,
  previous: ModuleRegistryRecord,
): ModuleRegistryRecord {
  const { state, sessionId, bytesDownloaded, totalBytes, errorCode, errorMessage } = snapshot;
  const installed = state === 'installed';
  // Has to come before the version check: a new installation gets the catalogue's version here and
  // so can't count as outdated.
  const history = historyAfter(module, snapshot, previous);
  // With 0.1.1 in the catalogue and 0.1.0 in the history, the comparison gives 1: the status
  // becomes 'update-available', while `installed` stays true.
  const isOutdated =
    installed &&
    history.installedVersion !== null &&
    compareVersion(module.version, history.installedVersion) > 0;
  return Object.freeze({
    ...catalogueFields(module),
    ...history,
    installed,
    currentStatus: isOutdated ? 'update-available' : state,
    sessionId,
    bytesDownloaded,
    totalBytes,
    errorCode,
    errorMessage,
  });
}

function historyAfter(
  module: ServiceModuleDefinition,
  { state, bundledInApk }: ModuleInstallationSnapshot,
  { installed, installedVersion, installationTimestamp, lastUpdate }: ModuleRegistryRecord,
) {
  // A download or failure in between sets `installed` to false, so the next 'installed' stamps the
  // new version. A repeated report keeps the old version, unless the module is bundled.
  if (state === 'installed' && (bundledInApk || !installed)) {
    const now = new Date().toISOString();
    return {
      installedVersion: module.version,
      installationTimestamp: installationTimestamp ?? now,
      lastUpdate: now,
    };
  }
  // A removal forgets the version and the installation time, so the next installation sets both
  // anew; lastUpdate survives.
  if (state === 'not-installed') {
    return { installedVersion: null, installationTimestamp: null, lastUpdate };
  }
  return { installedVersion, installationTimestamp, lastUpdate };
}

/** 1 if `a` is newer, -1 if `b` is, 0 if they are equal. */
export function compareVersion(a: string, b: string): number {
  // Parts are compared as numbers, since as text '32' comes before '4'. For 0.1.32 and 0.1.4 the
  // third pair gives 28, hence 1.
  const left = a.split('.').map(numberOf);
  const right = b.split('.').map(numberOf);
  for (let i = 0; i < Math.max(left.length, right.length); i++) {
    // The shorter version is filled up with zeros, which makes 1.0 equal to 1.0.0.
    const difference = (left[i] ?? 0) - (right[i] ?? 0);
    if (difference !== 0) return Math.sign(difference);
  }
  return 0;
}
