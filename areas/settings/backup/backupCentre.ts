/*
 * Holds the backup list, the preferences and the backup account for an open settings page, and
 * loads them into its store. The loaders note the owner first, wait for the data, and then pass it
 * to showFor, which drops it if the owner has changed. They can run singly, or together through
 * loadBackupCentre.
 */
import { createStore } from 'zustand/vanilla';

import type { BackupAccountIdentity } from '@/contract/backup';
import { useAppStore } from '@/store/appStore';
import { pageState } from '@/store/pageState';
import type { SettingsPage } from '../settingsPage';
import type { BackupPreferences } from '../storedKeys';
import type { BackupIndexEntry } from './backupPackage';
import { getBackupPreferences } from './backupPreferences';
import { getBackupAccountIdentity } from './cloud/backupAccount';
import { listBackups } from './localBackups';

interface BackupCentre {
  /** Newest first. */
  rows: BackupIndexEntry[];
  /** Null until they are loaded. */
  preferences: BackupPreferences | null;
  /** Null without one, and until it is loaded. */
  account: BackupAccountIdentity | null;
}

/** What the section knows of the person's backups. Settings keep it while they are open. */
export const backupCentre = pageState(() =>
  createStore<BackupCentre>(() => ({ rows: [], preferences: null, account: null })),
);

/**
 * An empty string stands for nobody signed in, which callers test as false.
 */
export const ownId = () => useAppStore.getState().user?.ovUserId ?? '';

/** Adds what was loaded, unless somebody else has signed in meanwhile. */
const showFor = (page: SettingsPage, owner: string, loaded: Partial<BackupCentre>) => {
  // The owner was noted before loading, and this runs after it. setState merges, so loaders
  // finishing in any order keep each other's fields.
  if (owner === ownId()) backupCentre(page).setState(loaded);
};

export async function loadBackupRows(page: SettingsPage): Promise<void> {
  const owner = ownId();
  try {
    // On failure the earlier rows stay.
    showFor(page, owner, { rows: await listBackups(owner) });
  } catch (error) {
    console.warn('[BackupCenter] list backups failed', error);
  }
}

export async function loadBackupAccount(page: SettingsPage): Promise<void> {
  const owner = ownId();
  // Without an owner the account is cleared, and no identity is asked for.
  showFor(page, owner, { account: owner ? await getBackupAccountIdentity() : null });
}

async function loadPreferences(page: SettingsPage): Promise<void> {
  const owner = ownId();
  showFor(page, owner, { preferences: await getBackupPreferences(owner) });
}

export async function loadBackupCentre(page: SettingsPage): Promise<void> {
  const warn = (what: string) => (error: unknown) =>
    console.warn(`[BackupCenter] the ${what} could not be read`, error);
  // Failures are caught one by one, so a part that can't be read doesn't hold back the others or
  // reject the whole. loadBackupRows catches its own.
  await Promise.all([
    loadBackupRows(page),
    loadBackupAccount(page).catch(warn('account')),
    loadPreferences(page).catch(warn('preferences')),
  ]);
}
