/*
 * Puts the modules of a backup back on the phone, in the order of portableModules, and counts what
 * each holds before and after. If one fails, those before it stay restored.
 */
import { portableModules, type RestoreMode } from './backupModules';
import { type BackupPackage, itemsOf } from './backupPackage';
import type { OnProgress } from './progress';

export interface RestoreResult {
  key: string;
  mode: RestoreMode;
  incomingCount: number;
  beforeCount: number;
  afterCount: number;
}

export async function restorePackage(
  ownerUid: string,
  backup: BackupPackage,
  mode: RestoreMode,
  onProgress?: OnProgress,
): Promise<RestoreResult[]> {
  const results: RestoreResult[] = [];
  for (const { key, count, restore } of portableModules) {
    const items = itemsOf(backup, key);
    // A module that the backup lacks is left alone and gets no result.
    if (!items) continue;
    const beforeCount = await count(ownerUid);
    // The backup's owner goes along because an imported file may come from another account than
    // the one restored to.
    await restore(ownerUid, items, mode, onProgress, backup.ownerUid);
    const afterCount = await count(ownerUid);
    results.push({ key, mode, incomingCount: items.length, beforeCount, afterCount });
  }
  return results;
}
