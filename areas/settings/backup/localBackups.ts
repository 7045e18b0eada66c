import { backupIndexKey, backupKey, importedBackupKey } from '../storedKeys';
import type { RestoreMode } from './backupModules';
import { type BackupIndexEntry, type BackupPackage, readBackupPackage } from './backupPackage';
import { createPackage } from './createPackage';
import type { OnProgress } from './progress';
import { type RestoreResult, restorePackage } from './restorePackage';

/** Newest first. */
export const listBackups = async (ownerUid: string): Promise<BackupIndexEntry[]> =>
  (ownerUid && (await backupIndexKey.of(ownerUid).get())) || [];

/** Each can be as large as all of the person's messages. */
const maxKept = 5;

/**
 * Saves what the person has chosen on the phone, in place of the oldest backup. A backup that fails
 * leaves the earlier ones.
 */
export async function createBackup(
  ownerUid: string,
  onProgress?: OnProgress,
): Promise<BackupPackage> {
  const backup = await createPackage(ownerUid, 'BKP-', onProgress);
  const { backupId, createdAt, categories } = backup;
  await backupKey.of(ownerUid, backupId).set(JSON.stringify(backup));
  // Only now, so that the list never names a backup that isn't there.
  let dropped: BackupIndexEntry[] = [];
  await backupIndexKey.of(ownerUid).change((index) => {
    const all = [{ backupId, createdAt, categories }, ...(index ?? [])];
    dropped = all.slice(maxKept);
    return all.slice(0, maxKept);
  });
  for (const old of dropped) await backupKey.of(ownerUid, old.backupId).remove();
  return backup;
}

export async function restoreBackup(
  ownerUid: string,
  backupId: string,
  mode: RestoreMode = 'merge',
  onProgress?: OnProgress,
): Promise<RestoreResult[]> {
  const text = await backupKey.of(ownerUid, backupId).get();
  if (!text) throw new Error('Backup not found');
  return restorePackage(ownerUid, readBackupPackage(text), mode, onProgress);
}

/** Every export is also a new backup on the phone. */
export async function createExportPackage(ownerUid: string, onProgress?: OnProgress) {
  if (!ownerUid) throw new Error('User not available');
  const backup = await createBackup(ownerUid, onProgress);
  const { backupId } = backup;
  return {
    ok: true,
    backupId,
    filename: `Orvanta-Export-${backupId}.json`,
    json: JSON.stringify(backup, null, 2),
    package: backup,
  };
}

/** Keeps a copy of the latest file. */
export async function saveImportedPackage(ownerUid: string, text: string): Promise<BackupPackage> {
  if (!ownerUid) throw new Error('User not available');
  const backup = readBackupPackage(text);
  await importedBackupKey.of(ownerUid, backup.backupId).set(text);
  for (const id of await importedBackupKey.idsAfter(ownerUid)) {
    if (id !== backup.backupId) await importedBackupKey.of(ownerUid, id).remove();
  }
  return backup;
}

/** The file may come from another account of the person: the preview shows whose it is. */
export async function restoreImportPackage(
  ownerUid: string,
  text: string,
  mode: RestoreMode = 'merge',
  onProgress?: OnProgress,
) {
  const backup = await saveImportedPackage(ownerUid, text);
  const results = await restorePackage(ownerUid, backup, mode, onProgress);
  return { backupId: backup.backupId, mode, results };
}
