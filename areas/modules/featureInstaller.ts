/*
 * Requests, watches and cancels the installation of feature modules and keeps the newest snapshot
 * of each. Answers to calls and events from the installer both end in `publish`, which updates the
 * shared map and tells the subscribers. Events know a module by its feature name only, so they
 * reach just those modules that a call has already put into the map.
 */
import { type Fields, fieldsOf, isFields } from '@/base/fields';
import { dynamicFeatures, onDynamicFeatureState } from '@/platform/modules/dynamicFeatures';
import {
  type ModuleInstallationSnapshot,
  type ModuleInstallationState,
  makeSnapshot,
  readInstallationState,
} from './installationSnapshot';

type SnapshotListener = (snapshot: ModuleInstallationSnapshot) => void;

const listeners = new Set<SnapshotListener>();
/**
 * By module id. A module has no entry until its first snapshot is published.
 */
const latest = new Map<string, ModuleInstallationSnapshot>();

/**
 * A request that hasn't been answered yet counts too, which keeps a second one from being sent.
 */
const activeOrInstalledStates: ModuleInstallationState[] = [
  'install-requested',
  'downloading',
  'installing',
  'installed',
];

const unavailable = 'Google Play Dynamic Feature delivery is unavailable in this build.';

export const isInstalledOrInstalling = ({ state }: ModuleInstallationSnapshot): boolean =>
  activeOrInstalledStates.includes(state);

export function subscribeModuleInstallationState(listener: SnapshotListener): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export const getCachedModuleInstallationState = (
  moduleId: string,
): ModuleInstallationSnapshot | null => latest.get(moduleId) ?? null;

function publish(snapshot: ModuleInstallationSnapshot): ModuleInstallationSnapshot {
  // Stored before the listeners run, so that a listener that reads the cached state finds the new
  // one.
  latest.set(snapshot.moduleId, snapshot);
  for (const listener of listeners) listener(snapshot);
  return snapshot;
}

onDynamicFeatureState((event) => {
  if (!isFields(event)) return;
  const featureName = String(event.featureName ?? '');
  const state = readInstallationState(event.state);
  // Works on a copy, since `publish` writes to the map and a listener may add modules to it. If
  // several modules share the feature, each gets a snapshot.
  for (const known of [...latest.values()]) {
    if (known.featureName !== featureName) continue;
    publish(makeSnapshot(known.moduleId, featureName, state, event));
  }
});

async function askForState(featureName: string): Promise<Fields> {
  // Such a package contains all modules.
  if (await dynamicFeatures?.isStandaloneApk?.()) {
    return { state: 'installed', bundledInApk: true };
  }
  // The full snapshot is preferred because it can carry progress and errors; the fallback below
  // has just the state. Where there is no native module, that state is undefined and is read as
  // "not-installed".
  if (dynamicFeatures?.getModuleSnapshot) {
    const answer = await dynamicFeatures.getModuleSnapshot(featureName);
    return fieldsOf(answer);
  }
  return { state: await dynamicFeatures?.getModuleState?.(featureName) };
}

/** Asks the installer. On failure returns the last known state. */
export async function loadModuleInstallationState(
  moduleId: string,
  featureName: string,
): Promise<ModuleInstallationSnapshot> {
  let answer: Fields;
  try {
    answer = await askForState(featureName);
  } catch {
    // Not published: a failed question says nothing new about the module, so subscribers hear
    // nothing.
    return latest.get(moduleId) ?? makeSnapshot(moduleId, featureName, 'not-installed');
  }
  return publish(makeSnapshot(moduleId, featureName, readInstallationState(answer.state), answer));
}

export async function requestModuleInstall(
  moduleId: string,
  featureName: string,
): Promise<ModuleInstallationSnapshot> {
  const known = latest.get(moduleId);
  if (known && isInstalledOrInstalling(known)) return known;

  // Published before the installer is asked, so that subscribers see the request at once and a
  // second call returns above.
  const requested = publish(makeSnapshot(moduleId, featureName, 'install-requested'));
  let answer: unknown;
  try {
    // Thrown inside the `try`, so that a build without the installer also ends in an
    // "install-failed" snapshot.
    if (!dynamicFeatures?.requestInstall) throw new Error(unavailable);
    answer = await dynamicFeatures.requestInstall(featureName);
  } catch (error) {
    // An event may have reported the failure already, with a more exact code and message, and
    // those must stay.
    if (latest.get(moduleId)?.state !== 'install-failed') {
      publish(makeSnapshot(moduleId, featureName, 'install-failed', failureOf(error)));
    }
    throw error;
  }

  // Events may already be ahead of the answer.
  const current = latest.get(moduleId) ?? requested;
  // An answer that isn't an object is the session id itself. With the answer 7 after an event has
  // reported "downloading", the snapshot stays "downloading" and gets session 7.
  if (!isFields(answer)) {
    return publish(
      makeSnapshot(moduleId, featureName, current.state, { ...current, sessionId: answer }),
    );
  }
  // The session comes from this answer alone: if it has none, 0 replaces the earlier one. Other
  // fields that the answer lacks keep their current values.
  const { sessionId = 0, ...fields } = answer;
  const state = readInstallationState(answer.state);
  return publish(makeSnapshot(moduleId, featureName, state, { ...current, ...fields, sessionId }));
}

function failureOf(error: unknown) {
  const { code, message } = fieldsOf(error);
  // A code that is missing, zero or not a number becomes -1, so a failure never has the code 0.
  return { errorCode: Number(code) || -1, errorMessage: message || 'Module installation failed.' };
}

/** True if there was an installation to cancel. An event reports its end. */
export async function cancelModuleInstall(moduleId: string): Promise<boolean> {
  const sessionId = latest.get(moduleId)?.sessionId;
  // Session 0 means that no installation is known, so there is nothing to cancel.
  if (!sessionId || !dynamicFeatures?.cancelInstall) return false;
  await dynamicFeatures.cancelInstall(sessionId);
  return true;
}

export async function requestModuleRemoval(
  moduleId: string,
  featureName: string,
): Promise<unknown> {
  publish(makeSnapshot(moduleId, featureName, 'removing'));
  if (!dynamicFeatures?.requestRemoval) {
    throw new Error('Dynamic Feature removal is unavailable in this build.');
  }
  return dynamicFeatures.requestRemoval(featureName);
}
