/*
 * Builds a backup in memory from the modules that the person has selected, loading them one after
 * another. Saving or sending it is up to the caller, who also chooses the prefix of its id.
 */
import { useAppStore } from '@/store/appStore';
import { portableModules } from './backupModules';
import { type BackupPackage, backupVersion } from './backupPackage';
import { getBackupPreferences } from './backupPreferences';
import type { OnProgress } from './progress';

/** Reads what the person has chosen for backups. */
export async function createPackage(
  ownerUid: string,
  idPrefix: string,
  onProgress?: OnProgress,
): Promise<BackupPackage> {
  const { selectedCategories } = await getBackupPreferences(ownerUid);
  const selected = portableModules.filter(({ key }) => selectedCategories.includes(key));
  const modules: BackupPackage['modules'] = {};
  for (const { key, version, load } of selected) {
    // If one module can't be loaded, the whole package fails, so no backup silently lacks a part.
    modules[key] = { version, items: await load(ownerUid, onProgress) };
  }
  const createdAt = Date.now();
  const { name, phone } = useAppStore.getState().user ?? {};
  // The id is the prefix and the time in base 36: a time of 1000 with "BKP-" gives "BKP-RS". The
  // contacts are also put at the top level, as an empty list if they weren't selected.
  return {
    backupId: idPrefix + createdAt.toString(36).toUpperCase(),
    backupVersion,
    ownerUid,
    ownerName: [name, phone].filter(Boolean).join(', '),
    createdAt,
    categories: selected.map(({ key }) => key),
    modules,
    contacts: modules.contacts?.items ?? [],
  };
}
