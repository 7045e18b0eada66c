/*
 * Carries out what a person can do with a service module: install, cancel, open, remove, repair
 * and update. It checks availability before installing or opening, leaves the talk with the
 * installer to `featureInstaller`, and tells the module registry when opening goes wrong.
 * Installing and opening each run once at a time per module.
 */
import { singleFlight } from '@/base/async';
import { dynamicFeatures } from '@/platform/modules/dynamicFeatures';
import {
  cancelModuleInstall,
  getCachedModuleInstallationState,
  isInstalledOrInstalling,
  loadModuleInstallationState,
  requestModuleInstall,
  requestModuleRemoval,
} from './featureInstaller';
import type { ModuleInstallationSnapshot } from './installationSnapshot';
import {
  markOrvantaModuleRepairRequired,
  refreshOrvantaModuleRegistryRecord,
} from './moduleRegistry';
import {
  assertOrvantaModuleAvailable,
  featureNameOf,
  type ServiceModuleDefinition,
} from './serviceModules';

type Module = ServiceModuleDefinition;

/** Calls for a module that is being worked on share the running call. */
function oncePerModule<Result>(work: (module: Module) => Promise<Result>) {
  // One entry per module id, kept after the run has ended. The work holds the module object of the
  // first call, so later calls with the same id use that object too.
  const runs = new Map<string, () => Promise<Result>>();
  return (module: Module): Promise<Result> => {
    const run = runs.get(module.id) ?? singleFlight(() => work(module));
    runs.set(module.id, run);
    return run();
  };
}

/**
 * Ids whose install request is under way. An id leaves once the request is answered, which may be
 * long before the download ends.
 */
const installing = new Set<string>();
const install = oncePerModule(runInstall);

export const isOrvantaModuleInstallLocked = (id: string): boolean => installing.has(id);

export async function installOrvantaModule(module: Module): Promise<ModuleInstallationSnapshot> {
  assertOrvantaModuleAvailable(module);
  const known = getCachedModuleInstallationState(module.id);
  // A cached "installed" is enough to return without asking the installer.
  return known?.state === 'installed' ? known : install(module);
}

async function runInstall(module: Module): Promise<ModuleInstallationSnapshot> {
  installing.add(module.id);
  try {
    // The cache may be empty or out of date, so the installer is asked first. A module that it
    // reports as installed or on its way isn't requested again.
    const current = await loadModuleInstallationState(module.id, featureNameOf(module));
    if (isInstalledOrInstalling(current)) return current;
    // The `await` is needed: without it, `finally` would lift the lock while the request is still
    // running.
    return await requestModuleInstall(module.id, featureNameOf(module));
  } finally {
    installing.delete(module.id);
  }
}

export const cancelOrvantaModuleInstall = (id: string): Promise<boolean> => cancelModuleInstall(id);

/** Opens the module over the app. */
export const openOrvantaModule = oncePerModule(async (module): Promise<unknown> => {
  assertOrvantaModuleAvailable(module);
  const { id, name } = module;
  const { state } = await loadModuleInstallationState(id, featureNameOf(module));
  if (state !== 'installed') {
    // Brings the registry up to date with the missing module. If that fails, the caller still gets
    // the error below, which matters more.
    await refreshOrvantaModuleRegistryRecord(id).catch(() => {});
    throw new Error(`${name} is not installed.`);
  }
  // This is a limit of the build, not damage to the module, so it isn't marked for repair.
  if (!dynamicFeatures?.openModule) {
    throw new Error('Dynamic Feature opening is unavailable in this build.');
  }
  try {
    return await dynamicFeatures.openModule(featureNameOf(module));
  } catch (error) {
    const message = error instanceof Error ? error.message : '';
    // An installed module that won't open is marked for repair. A failure to write the mark is
    // ignored, so that the caller gets the original error.
    await markOrvantaModuleRepairRequired(
      id,
      message || `${name} could not be opened. Remove and reinstall the module.`,
    ).catch(() => {});
    throw error;
  }
});

export async function removeOrvantaModule(module: Module): Promise<true> {
  // Resolves when the request has been accepted; the removal itself may still be going on.
  await requestModuleRemoval(module.id, featureNameOf(module));
  return true;
}

/** Removes the module, then always throws the sentence that says how to reinstall it. */
export async function repairOrvantaModule(module: Module): Promise<never> {
  // If the request fails, its own error reaches the caller instead of the sentence below.
  await removeOrvantaModule(module);
  throw new Error(
    `${module.name} removal was requested. Restart Orvanta after Google Play completes removal, then install it again.`,
  );
}

/** Always throws the sentence that says where updates come from. */
export async function updateOrvantaModule(module: Module): Promise<never> {
  throw new Error(
    `${module.name} updates are delivered with a newer Orvanta App Bundle. Update Orvanta first; the module registry will then reconcile the feature version.`,
  );
}
