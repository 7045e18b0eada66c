/*
 * Simulates the delivery of features in a browser. Requests answer early, while timed steps carry
 * on in the background and report each state to the listeners. A state in progress is kept in a
 * map, and a completed installation as a key in storage; a snapshot looks at the map first and
 * then at the key. The local server can name a trouble, which changes the outcome of a snapshot,
 * an installation or an opening.
 */
import { localServerAddress } from '../network/localServer';
import { keyValue } from '../storage/keyValue';
import { clearBackActions } from '../touch/backAction.web';
import type { DynamicFeatures } from './dynamicFeatures.types';

interface FeatureState {
  state: string;
  sessionId?: number;
  bytesDownloaded?: number;
  totalBytes?: number;
  errorCode?: number;
  errorMessage?: string;
}

const pages: Record<string, string> = {
  kelbo: '/features/kelbo/',
  brovikmanager: '/features/brovik-manager/',
};

const totalBytes = 6_400_000;
const downloadSteps = 8;
const stepMilliseconds = 200;

const listeners: ((event: unknown) => void)[] = [];
/** What is going on at the moment; what is installed outlives the page in the phone's storage. */
const runningInstalls = new Map<string, FeatureState>();
let lastSessionId = 0;

const installedKey = (featureName: string) => `browser.feature.${featureName}`;
const pause = () => new Promise((resolve) => setTimeout(resolve, stepMilliseconds));

/** Plays Google Play: `/dev` decides what goes wrong. */
export const dynamicFeatures: DynamicFeatures = {
  async getModuleSnapshot(featureName) {
    const current = runningInstalls.get(featureName);
    if (current) return current;
    // Without the key the answer is known, so the server is asked only about installed features.
    if (!(await keyValue.get(installedKey(featureName)))) return { state: 'not-installed' };
    const isOutdated = (await troubleOf(featureName)) === 'outdated';
    return { state: isOutdated ? 'update-available' : 'installed' };
  },

  async requestInstall(featureName) {
    const sessionId = ++lastSessionId;
    // Runs up to its first pause before this method goes on, so "install-requested" is reported
    // before the caller has the session's number.
    void playInstallation(featureName, sessionId);
    return sessionId;
  },

  async requestRemoval(featureName) {
    report(featureName, { state: 'removing' });
    // The caller's promise doesn't wait for this: it resolves while the state is still "removing".
    void pause().then(async () => {
      await keyValue.remove(installedKey(featureName));
      finish(featureName, { state: 'not-installed' });
    });
  },

  async openModule(featureName) {
    if (__DEV__) throw new Error('Features open in the built app only: run npm start.');
    if ((await troubleOf(featureName)) === 'opening') {
      throw new Error('The feature is damaged. Remove and reinstall the module.');
    }
    // Going back in the history would end the loading of the page.
    await clearBackActions();
    // A name without a page leads to the start page.
    location.assign(pages[featureName] ?? '/');
  },
};

export function onDynamicFeatureState(listener: (event: unknown) => void): void {
  listeners.push(listener);
}

async function playInstallation(featureName: string, sessionId: number): Promise<void> {
  report(featureName, { state: 'install-requested', sessionId });
  // Both ends count, which makes nine reports: 0, 800,000, 1,600,000 and so on up to 6,400,000
  // bytes. With the two pauses after the loop, the waiting adds up to 11 × 200 ms, or 2.2 seconds.
  for (let step = 0; step <= downloadSteps; step++) {
    await pause();
    const bytesDownloaded = (totalBytes * step) / downloadSteps;
    report(featureName, { state: 'downloading', sessionId, bytesDownloaded, totalBytes });
  }
  await pause();
  report(featureName, { state: 'installing', sessionId });
  await pause();
  // Checked only after the download steps, so a connection lost on the way fails here. Offline,
  // the server isn't asked at all.
  if (!navigator.onLine || (await troubleOf(featureName)) === 'installation') {
    const errorMessage = 'Google Play could not install this module. Try again later.';
    finish(featureName, { state: 'install-failed', sessionId, errorCode: -100, errorMessage });
    return;
  }
  // Stored before finish() clears the running state; otherwise a snapshot in between would say
  // "not-installed".
  await keyValue.set(installedKey(featureName), 'yes');
  finish(featureName, { state: 'installed', sessionId });
}

/**
 * Stores the state before telling the listeners, so a listener that asks for a snapshot gets the
 * same state.
 */
function report(featureName: string, state: FeatureState): void {
  runningInstalls.set(featureName, state);
  for (const listener of listeners) listener({ featureName, ...state });
}

/**
 * For last states. Listeners still get them, but later snapshots come from storage: after a failed
 * first installation they say "not-installed", without the error.
 */
function finish(featureName: string, state: FeatureState): void {
  report(featureName, state);
  runningInstalls.delete(featureName);
}

/** Without an answer all goes well: an installed feature also opens offline. */
async function troubleOf(featureName: string): Promise<unknown> {
  try {
    const response = await fetch(`${localServerAddress}/api/feature-delivery/${featureName}`);
    return ((await response.json()) as { trouble?: unknown }).trouble;
  } catch {
    return undefined;
  }
}
