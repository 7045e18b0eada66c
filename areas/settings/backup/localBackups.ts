import { backupIndexKey, backupKey, importedBackupKey } from '../storedKeys';
import { portableModules, type RestoreMode } from './backupModules';
import {
  type BackupIndexEntry,
  type BackupPackage,
  backupVersion,
  itemsOf,
  readBackupPackage,
} from './backupPackage';
import { getBackupPreferences } from './backupPreferences';

interface RestoreResult {
  key: string;
  mode: RestoreMode;
  incomingCount: number;
  beforeCount: number;
  afterCount: number;
}

/** Newest first. */
export const listBackups = async (ownerUid: string): Promise<BackupIndexEntry[]> =>
  (ownerUid && (await backupIndexKey.of(ownerUid).get())) || [];

/** Saves what the person has chosen on the phone. A backup that fails leaves the earlier ones. */
export async function createBackup(ownerUid: string): Promise<BackupPackage> {
  const { selectedCategories } = await getBackupPreferences(ownerUid);
  const selected = portableModules.filter(({ key }) => selectedCategories.includes(key));
  const modules: BackupPackage['modules'] = {};
  for (const { key, version, load } of selected) {
    modules[key] = { version, items: await load(ownerUid) };
  }
  const createdAt = Date.now();
  const backupId = `BKP-${createdAt.toString(36).toUpperCase()}`;
  const categories = selected.map(({ key }) => key);
  const backup: BackupPackage = {
    backupId,
    backupVersion,
    ownerUid,
    createdAt,
    categories,
    modules,
    contacts: modules.contacts?.items ?? [],
  };
  await backupKey.of(ownerUid, backupId).set(backup);
  // Only now, so that the list never names a backup that isn't there.
  await backupIndexKey
    .of(ownerUid)
    .change((index) => [{ backupId, createdAt, categories }, ...(index ?? [])]);
  return backup;
}

async function restorePackage(
  ownerUid: string,
  backup: BackupPackage,
  mode: RestoreMode,
): Promise<RestoreResult[]> {
  const results: RestoreResult[] = [];
  for (const { key, count, restore } of portableModules) {
    const items = itemsOf(backup, key);
    if (!items) continue;
    const beforeCount = await count(ownerUid);
    await restore(ownerUid, items, mode);
    const afterCount = await count(ownerUid);
    results.push({ key, mode, incomingCount: items.length, beforeCount, afterCount });
  }
  return results;
}

export async function restoreBackup(
  ownerUid: string,
  backupId: string,
  mode: RestoreMode = 'merge',
): Promise<RestoreResult[]> {
  const backup = await backupKey.of(ownerUid, backupId).get();
  if (!backup) throw new Error('Backup not found');
  return restorePackage(ownerUid, backup, mode);
}

/** Every export is also a new backup on the phone. */
export async function createExportPackage(ownerUid: string) {
  if (!ownerUid) throw new Error('User not available');
  const backup = await createBackup(ownerUid);
  const { backupId } = backup;
  return {
    ok: true,
    backupId,
    filename: `Orvanta-Export-${backupId}.json`,
    json: JSON.stringify(backup, null, 2),
    package: backup,
  };
}

/** Keeps a copy of the file. */
export async function saveImportedPackage(ownerUid: string, text: string): Promise<BackupPackage> {
  if (!ownerUid) throw new Error('User not available');
  const backup = readBackupPackage(text);
  await importedBackupKey.of(ownerUid, backup.backupId).set(backup);
  return backup;
}

/** The file may come from another account of the person: the preview shows whose it is. */
export async function restoreImportPackage(
  ownerUid: string,
  text: string,
  mode: RestoreMode = 'merge',
) {
  const backup = await saveImportedPackage(ownerUid, text);
  const results = await restorePackage(ownerUid, backup, mode);
  return { backupId: backup.backupId, mode, results };
}
