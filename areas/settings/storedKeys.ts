import {
  type BackupCategory,
  storedJson,
  storedSecret,
  storedText,
} from '@/base/storage/storedKey';
import type { StateMapping } from '@/contract/stateMapping';
import type { BackupIndexEntry } from './backup/backupPackage';

export interface BackupPreferences {
  selectedCategories: BackupCategory[];
  autoBackupEnabled: boolean;
  updatedAt: number;
}

export interface CommonState {
  /** The items of each part of the data. */
  state: NonNullable<StateMapping['package']>;
  /** Of the other phone's state that was taken over last. */
  takenAt?: string;
  /** When this phone has saved this very state. */
  savedAt?: string;
}

export const screenColourKey = storedText('@orvanta/settings-screen-colour', 'look');

/** One for each backup, by person and backup: a package as JSON. */
export const backupKey = storedText('orvanta:backup:', 'account');
/** One list per person, newest first. */
export const backupIndexKey = storedJson<BackupIndexEntry[]>('orvanta:backup:index:', 'account');
/** Copies of imported files, by person and backup. */
export const importedBackupKey = storedText('orvanta:backup:imported:', 'account');
export const backupPreferencesKey = storedJson<Partial<BackupPreferences>>(
  'orvanta:backup:preferences:',
  'account',
);

/**
 * The time of the latest backup that this phone has made or restored, by person, cloud and the
 * account there.
 */
export const knownCloudBackupKey = storedText('orvanta:backup:cloud:', 'account');
/** When the last automatic backup was made, in milliseconds. */
export const lastAutomaticBackupKey = storedJson<number>('orvanta:backup:auto:last:', 'account');

/** These open a person's own clouds, by that person. Automatic backups go on after a new sign-in. */
export const googleRefreshTokenKey = storedSecret('orvanta.backup.google.token.', 'account');
export const microsoftRefreshTokenKey = storedSecret('orvanta.backup.microsoft.token.', 'account');

/** The state that a person's phones had in common when this one last looked. */
export const commonStateKey = storedJson<CommonState>('orvanta:state-mapping:', 'account');
