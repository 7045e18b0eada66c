/*
 * Keeps a record of each catalogue module in memory, copies them to storage and tells listeners
 * about changes. The first use loads the stored records and then subscribes to the installer,
 * whose reports are merged with the current record, published and saved. The asynchronous
 * functions wait for this opening before they touch a record; the getters read memory at once and
 * give defaults until it is done.
 */
import { type Fields, fieldsOf } from '@/base/fields';
import { loadModuleInstallationState, subscribeModuleInstallationState } from './featureInstaller';
import { fromSnapshot, type ModuleRegistryRecord, readModuleRecord } from './moduleRecord';
import {
  getOrvantaServiceModuleDefinition,
  ORVANTA_SERVICE_MODULES,
  type ServiceModuleDefinition,
} from './serviceModules';
import { moduleRegistryKey } from './storedKeys';

type RecordListener = (record: ModuleRegistryRecord) => void;

const records = new Map<string, ModuleRegistryRecord>();
const listeners = new Set<RecordListener>();
let opened: Promise<void> | undefined;

/**
 * Keeps the promise instead of a flag, so that calls made during loading wait for the same load
 * and no second subscription starts.
 */
const openRegistry = (): Promise<void> => (opened ??= startRegistry());

/** Loads the registry and follows the installer, once for the whole app. */
async function startRegistry(): Promise<void> {
  const stored = await readStored();
  // The stored records go in before the subscription, since a report takes the installed version
  // and times from them. Nothing has changed yet, so replaceRecord does without a write.
  for (const module of ORVANTA_SERVICE_MODULES) {
    replaceRecord(readModuleRecord(module, stored[module.id]));
  }
  subscribeModuleInstallationState((snapshot) => {
    const module = getOrvantaServiceModuleDefinition(snapshot.moduleId);
    if (module) publish(fromSnapshot(module, snapshot, recordOf(module)));
  });
}

/** An unreadable registry is rebuilt from the installer's reports. */
const readStored = async (): Promise<Fields> =>
  fieldsOf(await moduleRegistryKey.get().catch(() => null));

const recordOf = (module: ServiceModuleDefinition): ModuleRegistryRecord =>
  records.get(module.id) ?? readModuleRecord(module, null);

function replaceRecord(record: ModuleRegistryRecord): void {
  records.set(record.moduleId, record);
  for (const listener of listeners) listener(record);
}

function publish(record: ModuleRegistryRecord): ModuleRegistryRecord {
  // Memory comes first: listeners and getters see the change without waiting for storage, even if
  // the write fails.
  replaceRecord(record);
  // Not critical: the next write contains all records again.
  moduleRegistryKey.set(Object.fromEntries(records)).catch(() => {});
  return record;
}

/**
 * Lays the fields over the latest record and keeps the others. Call it after the registry has
 * opened, or loading would replace the change with what was stored.
 */
const change = (module: ServiceModuleDefinition, fields: Partial<ModuleRegistryRecord>) =>
  publish(Object.freeze({ ...recordOf(module), ...fields }));

function requireModule(id: string): ServiceModuleDefinition {
  const module = getOrvantaServiceModuleDefinition(id);
  if (!module) throw new Error(`Unknown Orvanta module: ${id}`);
  return module;
}

export async function initialiseOrvantaModuleRegistry(): Promise<ModuleRegistryRecord[]> {
  await Promise.all(
    ORVANTA_SERVICE_MODULES.map(({ id }) => refreshOrvantaModuleRegistryRecord(id)),
  );
  return getOrvantaModuleRegistryRecords();
}

/** Asks the installer, whose answer updates the record like any other report. */
export async function refreshOrvantaModuleRegistryRecord(
  id: string,
): Promise<ModuleRegistryRecord> {
  await openRegistry();
  const module = requireModule(id);
  const { state } = await loadModuleInstallationState(id, recordOf(module).featureName);
  // Read again after the wait, because reports may have replaced the record in the meantime.
  const record = recordOf(module);
  // Modules are updated together with the app.
  const hasArrived = state === 'installed' && record.currentStatus === 'update-available';
  // With 0.1.0 stored and 0.1.1 in the app, the report gives 'update-available'; the installer's
  // 'installed' then settles the record at 0.1.1.
  return hasArrived ? markOrvantaModuleUpdated(id) : record;
}

/** Returns the function that ends the subscription. */
export function subscribeOrvantaModuleRegistry(listener: RecordListener): () => void {
  // Added before opening, so that a first subscriber also hears the loaded records. Later ones
  // hear only changes and have to read the current records themselves.
  listeners.add(listener);
  void openRegistry();
  return () => listeners.delete(listener);
}

/** The record in memory; null for an unknown module. */
export function getOrvantaModuleRegistryRecord(id: string): ModuleRegistryRecord | null {
  const module = getOrvantaServiceModuleDefinition(id);
  return module && recordOf(module);
}

export const getOrvantaModuleRegistryRecords = (): ModuleRegistryRecord[] =>
  ORVANTA_SERVICE_MODULES.map(recordOf);

export async function markOrvantaModuleUpdated(id: string): Promise<ModuleRegistryRecord> {
  await openRegistry();
  const module = requireModule(id);
  // The installation time isn't among these fields, so it keeps its value.
  return change(module, {
    installed: true,
    installedVersion: module.version,
    lastUpdate: new Date().toISOString(),
    currentStatus: 'installed',
    errorCode: 0,
    errorMessage: '',
  });
}

export async function clearOrvantaModuleRegistryInstallation(id: string): Promise<void> {
  await openRegistry();
  const module = getOrvantaServiceModuleDefinition(id);
  if (!module) return;
  const { lastUpdate } = recordOf(module);
  // Reading a record with nothing but lastUpdate resets all other stored fields to their defaults.
  publish(readModuleRecord(module, { lastUpdate }));
}

/** For an installed module that couldn't be opened. */
export async function markOrvantaModuleRepairRequired(
  id: string,
  message: string,
): Promise<ModuleRegistryRecord | null> {
  await openRegistry();
  const module = getOrvantaServiceModuleDefinition(id);
  if (!module) return null;
  // `installed` beside 'install-failed' tells a damaged module from a failed installation. The
  // installer's next report replaces status, code and message.
  return change(module, {
    installed: true,
    currentStatus: 'install-failed',
    errorCode: -2,
    errorMessage: message || `${module.name} needs repair. Remove and reinstall the module.`,
  });
}
