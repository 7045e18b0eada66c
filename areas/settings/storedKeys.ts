import { storedJson, storedText } from '@/base/storage/storedKey';
import type { BackupIndexEntry, BackupPackage } from './backup/backupPackage';
import type { BackupPreferences } from './backup/backupPreferences';
import type { CommonState } from './backup/stateMapping';

export const screenColourKey = storedText('@orvanta/settings-screen-colour', 'look');

/** One for each backup, by person and backup. */
export const backupKey = storedJson<BackupPackage>('orvanta:backup:', 'account');
/** One list per person, newest first. */
export const backupIndexKey = storedJson<BackupIndexEntry[]>('orvanta:backup:index:', 'account');
/** Copies of imported files, by person and backup. */
export const importedBackupKey = storedJson<BackupPackage>('orvanta:backup:imported:', 'account');
export const backupPreferencesKey = storedJson<Partial<BackupPreferences>>(
  'orvanta:backup:preferences:',
  'account',
);

/** The state that a person's phones had in common when this one last looked. */
export const commonStateKey = storedJson<CommonState>('orvanta:state-mapping:', 'account');
