/*
 * Loads and saves one person's backup choices. What was stored and what is about to be stored both
 * pass through the same normalizer, so callers get complete preferences whatever the storage held.
 */
import { type BackupPreferences, backupPreferencesKey } from '../storedKeys';
import { portableModules } from './backupModules';

const portableKeys = portableModules.map(({ key }) => key);

/**
 * Without a stored list, all portable parts count as chosen, but a stored empty list stays empty.
 * Duplicates and unknown keys drop out: ['contacts', 'contacts', 'x'] becomes ['contacts'].
 */
function readPreferences(stored: Partial<BackupPreferences> | null): BackupPreferences {
  const { selectedCategories, autoBackupEnabled, updatedAt } = stored ?? {};
  return {
    selectedCategories: Array.isArray(selectedCategories)
      ? [...new Set(selectedCategories)].filter((key) => portableKeys.includes(key))
      : portableKeys,
    autoBackupEnabled: autoBackupEnabled === true,
    updatedAt: Number(updatedAt) || 0,
  };
}

export const getBackupPreferences = async (ownerUid: string): Promise<BackupPreferences> =>
  readPreferences(ownerUid ? await backupPreferencesKey.of(ownerUid).get() : null);

export async function saveBackupPreferences(
  ownerUid: string,
  change: Partial<Omit<BackupPreferences, 'updatedAt'>>,
): Promise<BackupPreferences> {
  if (!ownerUid) throw new Error('User not available');
  return backupPreferencesKey
    .of(ownerUid)
    .change((stored) =>
      readPreferences({ ...readPreferences(stored), ...change, updatedAt: Date.now() }),
    );
}
