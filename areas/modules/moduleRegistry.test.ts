/*
 * Runs the registry and the module actions against in-memory storage and an in-memory Google Play.
 * Each app comes from startApp, which loads the code anew because the registry keeps its state at
 * module level. A test then works from two sides, with the actions a person takes and the reports
 * a phone sends, and compares the record in memory or in storage.
 */
import type * as GooglePlay from '@/platform/modules/dynamicFeatures.memory';
import type { DynamicFeatures } from '@/platform/modules/dynamicFeatures.types';
import type * as Storage from '@/platform/storage/keyValue.memory';
import type * as Actions from './moduleActions';
import type * as Registry from './moduleRegistry';
import type * as Catalogue from './serviceModules';

/**
 * Has to equal the key the registry uses, or it would never see the records that startApp puts
 * there.
 */
const storageKey = 'orvanta:modules:registry:v1';

/** Resolves when everything that doesn't need the phone is done. */
const settled = () => new Promise(setImmediate);

/** Starts the app with this storage and these answers from Google Play. */
async function startApp(native: DynamicFeatures, remembered: unknown = {}) {
  // Empties the module cache, so that the registry's records, listeners and opening promise start
  // afresh. The loading has to follow it, so that everything shares the same new instances.
  jest.resetModules();
  const load = <Module extends object>(path: string) => jest.requireActual<Module>(path);
  const { keyValue } = load<typeof Storage>('@/platform/storage/keyValue.memory');
  // The registry reads storage just once, when it opens, so the records have to be there before.
  await keyValue.set(storageKey, JSON.stringify(remembered));
  const play = load<typeof GooglePlay>('@/platform/modules/dynamicFeatures.memory');
  // Replaces methods on the shared object itself; those that a test leaves out stay as they are.
  Object.assign(play.dynamicFeatures, native);
  const registry = load<typeof Registry>('./moduleRegistry');
  const actions = load<typeof Actions>('./moduleActions');
  const { getOrvantaServiceModuleDefinition } = load<typeof Catalogue>('./serviceModules');
  const kelbo = getOrvantaServiceModuleDefinition('kelbo');
  if (!kelbo) throw new Error('Kelbo is missing from the catalogue.');
  return {
    ...registry,
    ...actions,
    kelbo,
    report: (event: object) => play.reportFeatureState({ featureName: 'kelbo', ...event }),
    record: () => registry.getOrvantaModuleRegistryRecord('kelbo'),
    stored: async () => {
      // The registry doesn't wait for its writes, so reading at once could still find the old
      // text.
      await settled();
      return JSON.parse((await keyValue.get(storageKey)) ?? '{}');
    },
  };
}

const answering = (state: string) => async () => ({ state });
/**
 * The version has to match Kelbo's in the catalogue, since a finished installation is stamped with
 * that one.
 */
const installed = { installed: true, installedVersion: '0.1.1', currentStatus: 'installed' };

test('an installation is followed from the press to the installed version', async () => {
  // Replaced by the promise's resolve function once requestInstall is called, which lets the test
  // choose when Google Play answers.
  let answer = (_sessionId: number) => {};
  const requestInstall = jest.fn(() => new Promise<number>((resolve) => (answer = resolve)));
  const app = await startApp({ getModuleSnapshot: answering('not-installed'), requestInstall });
  await app.initialiseOrvantaModuleRegistry();

  // Two presses in a row have to share one request, which the call count below confirms.
  const presses = [app.installOrvantaModule(app.kelbo), app.installOrvantaModule(app.kelbo)];
  await settled();
  expect(app.record()?.currentStatus).toBe('install-requested');
  // Progress arrives before the session number. The answer has to add the 7 without setting back
  // the status or the 512 bytes.
  app.report({ state: 'downloading', bytesDownloaded: 512, totalBytes: 1024 });
  answer(7);
  await Promise.all(presses);

  expect(requestInstall).toHaveBeenCalledTimes(1);
  expect(app.record()).toMatchObject({
    currentStatus: 'downloading',
    sessionId: 7,
    bytesDownloaded: 512,
  });
  // The download has left `installed` false, so this report stamps the catalogue's version.
  app.report({ state: 'installed' });
  expect(app.record()).toMatchObject(installed);
  expect((await app.stored()).kelbo).toMatchObject(installed);
});

test('a failed installation says why, and can be repeated', async () => {
  // Only the first call fails; the answer to the second is queued just before the repeated press.
  const requestInstall = jest.fn().mockRejectedValueOnce({ code: -6, message: 'No network' });
  const app = await startApp({ getModuleSnapshot: answering('not-installed'), requestInstall });
  await app.initialiseOrvantaModuleRegistry();

  await expect(app.installOrvantaModule(app.kelbo)).rejects.toMatchObject({ code: -6 });
  const failure = { currentStatus: 'install-failed', installed: false };
  expect(app.record()).toMatchObject({ ...failure, errorCode: -6, errorMessage: 'No network' });
  requestInstall.mockResolvedValueOnce({ state: 'installed', sessionId: 8 });
  await app.installOrvantaModule(app.kelbo);
  expect(app.record()).toMatchObject(installed);
});

test('a phone that gives no answer leaves the record as it is', async () => {
  const getModuleSnapshot = () => Promise.reject(new Error('Google Play is busy'));
  // The refresh has to cope with the rejection, since initialising waits for all modules together
  // and one rejected refresh would fail the whole call.
  const app = await startApp({ getModuleSnapshot }, { kelbo: installed, unknown: {} });
  await app.initialiseOrvantaModuleRegistry();
  expect(app.record()).toMatchObject(installed);
});

test('after an update of the app, an installed module is up to date and can be opened', async () => {
  const old = { ...installed, installedVersion: '0.1.0', installationTimestamp: 'then' };
  // One outdated record, one value that is no record, and one module that the catalogue doesn't
  // have.
  const app = await startApp(
    { getModuleSnapshot: answering('installed') },
    { kelbo: old, 'brovik-manager': 5, gone: old },
  );
  await app.initialiseOrvantaModuleRegistry();
  // The report turns 0.1.0 into 'update-available', then the refresh marks the module as updated.
  // The time of the first installation stays.
  expect(app.record()).toMatchObject({ ...installed, installationTimestamp: 'then' });
  // Each write contains just the records in memory, which are the catalogue's, so 'gone'
  // disappears.
  expect(Object.keys(await app.stored())).toEqual(['brovik-manager', 'kelbo']);
});

test('a module that does not open can be repaired: removed and installed again', async () => {
  const openModule = jest.fn().mockRejectedValue(new Error('Damaged'));
  const app = await startApp({
    getModuleSnapshot: answering('installed'),
    openModule,
    // The report arrives while the removal is still being requested, before its promise resolves.
    requestRemoval: async () => app.report({ state: 'not-installed' }),
  });
  await app.initialiseOrvantaModuleRegistry();

  const presses = [app.openOrvantaModule(app.kelbo), app.openOrvantaModule(app.kelbo)];
  for (const press of presses) await expect(press).rejects.toThrow('Damaged');
  expect(openModule).toHaveBeenCalledTimes(1);
  // `installed` stays true here, unlike after a failed installation, and -2 asks for the repair.
  const repair = { currentStatus: 'install-failed', installed: true, errorCode: -2 };
  expect(app.record()).toMatchObject({ ...repair, errorMessage: 'Damaged' });
  // The repair goes no further than the removal here: it rejects with a message and leaves the
  // module not installed.
  await expect(app.repairOrvantaModule(app.kelbo)).rejects.toThrow('removal was requested');
  expect(app.record()).toMatchObject({ currentStatus: 'not-installed', installedVersion: null });
});

test('a build without Google Play says so; a package with everything needs none', async () => {
  const bare = await startApp({});
  await expect(bare.installOrvantaModule(bare.kelbo)).rejects.toThrow('unavailable in this build');
  await expect(bare.openOrvantaModule(bare.kelbo)).rejects.toThrow('Kelbo is not installed.');

  // No module snapshot is given: the answer that the package is standalone is enough to make both
  // modules installed.
  const whole = await startApp({ isStandaloneApk: async () => true });
  const records = await whole.initialiseOrvantaModuleRegistry();
  expect(records.map(({ currentStatus }) => currentStatus)).toEqual(['installed', 'installed']);
});
