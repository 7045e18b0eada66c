/*
 * Carries out what a person can do with backups: create, restore, export, import and choose
 * categories. The actions do nothing when nobody is signed in. Those on backups and files work
 * inside page.run, with withProgress around the slow step and an alert for the outcome. Restoring
 * takes two runs: the first shows what would be restored, and a button of its alert starts the
 * second. Category switches go through a queue instead, and share the preferences held in
 * backupCentre.
 */
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { keyedQueue } from '@/base/async';
import { toUtf8 } from '@/base/bytes/utf8';
import { formatMoment } from '@/base/dates';
import type { BackupCategory } from '@/base/storage/storedKey';
import { pickDocument } from '@/platform/media/documentPicker';
import { fileHandOver } from '@/platform/media/fileHandOver';
import { files } from '@/platform/storage/files';
import type { SettingsPage } from '../settingsPage';
import { confirmReplacing, failing, lines } from './backupAlerts';
import { backupCentre, loadBackupRows, ownId } from './backupCentre';
import { portableModules, type RestoreMode } from './backupModules';
import { previewImportPackage } from './backupPackage';
import { saveBackupPreferences } from './backupPreferences';
import {
  createBackup,
  createExportPackage,
  listBackups,
  restoreBackup,
  restoreImportPackage,
} from './localBackups';

const jsonType = 'application/json';

/** The parts of a backup, named as on their switches. */
const namesOf = (keys: readonly string[]) =>
  keys
    .map((key) => portableModules.find((module) => module.key === key)?.label ?? key)
    .join(', ') || 'None';

export async function backupNow(page: SettingsPage): Promise<void> {
  const owner = ownId();
  if (!owner) return;
  await page.run(failing('Backup Failed'), async () => {
    const { backupId, contacts } = await page.withProgress((onProgress) =>
      createBackup(owner, onProgress),
    );
    // Reloaded before the alert, so that the list behind it already has the new backup.
    await loadBackupRows(page);
    brovikAlertAlert(
      'Backup Complete',
      lines('Backup created.', '', `ID: ${backupId}`, `Contacts: ${contacts.length}`),
    );
  });
}

export async function restoreLatestBackup(page: SettingsPage): Promise<void> {
  const owner = ownId();
  if (!owner) return;
  await page.run(failing('Restore Failed'), async () => {
    // The first row is the newest. With an empty list, latest is undefined and the check below
    // ends the action.
    const [latest] = await listBackups(owner);
    if (!latest?.backupId) {
      brovikAlertAlert('No Backup Found', 'No local Orvanta backup was found on this device.');
      return;
    }
    // Runs from a button, after the surrounding run has shown its alert, so restoreLocally opens a
    // run of its own. It keeps the owner and backup id that the alert was made for.
    const restore = (mode: RestoreMode) => void restoreLocally(page, owner, latest.backupId, mode);
    brovikAlertAlert(
      'Restore Backup',
      lines('Restore latest backup?', '', `ID: ${latest.backupId}`, 'Mode: Merge'),
      [
        { text: 'Cancel', style: 'cancel' },
        { text: 'Merge', onPress: () => restore('merge') },
        {
          text: 'Replace',
          style: 'destructive',
          // Replacing needs a second consent, which lists the parts that will be overwritten;
          // merging starts at once.
          onPress: () => confirmReplacing(latest, () => restore('replace')),
        },
      ],
    );
  });
}

const restoreLocally = (page: SettingsPage, owner: string, backupId: string, mode: RestoreMode) =>
  page.run(failing('Restore Failed'), async () => {
    const results = await page.withProgress((onProgress) =>
      restoreBackup(owner, backupId, mode, onProgress),
    );
    brovikAlertAlert(
      'Restore Complete',
      lines(
        `Eligible modules restored by ${mode}.`,
        '',
        `Modules: ${namesOf(results.map(({ key }) => key))}`,
      ),
    );
  });

export async function exportMyData(page: SettingsPage): Promise<void> {
  const owner = ownId();
  if (!owner) return;
  await page.run(failing('Export Failed'), async () => {
    const { backupId, filename, json } = await page.withProgress((onProgress) =>
      createExportPackage(owner, onProgress),
    );
    // Comes before the folder is chosen, so the list is up to date even if the person then
    // cancels.
    await loadBackupRows(page);
    if (await saveToFolder(filename, json)) {
      brovikAlertAlert(
        'Export Complete',
        `Backup ${backupId} was saved to the destination you selected.`,
      );
    } else {
      brovikAlertAlert(
        'Export Cancelled',
        'No backup destination was selected. Orvanta did not save the export elsewhere.',
      );
    }
  });
}

/** False if the person chooses no folder. */
async function saveToFolder(name: string, json: string): Promise<boolean> {
  // The export is first written to a file of the app, because the hand-over takes an address and
  // not the text itself.
  const address = await files.write(files.addressOf(name), toUtf8(json), jsonType);
  try {
    // The await matters: without it, finally would remove the file while it is still being handed
    // over.
    return await fileHandOver.save({ address, name, mimeType: jsonType });
  } finally {
    files.remove(address);
  }
}

/** Null if the person chooses no file. */
async function readPickedFile(): Promise<string | null> {
  const picked = await pickDocument([jsonType]);
  if (!picked) return null;
  try {
    // Awaited for the same reason: the picked file has to be read before finally removes it.
    return await files.readText(picked.uri);
  } finally {
    files.remove(picked.uri);
  }
}

/** Shows what a file holds, and restores it if the person agrees. */
export async function importMyData(page: SettingsPage): Promise<void> {
  const owner = ownId();
  if (!owner) return;
  await page.run(failing('Import Failed'), async () => {
    const text = await readPickedFile();
    // Only null means that nothing was picked. An empty file goes on to the preview, which throws.
    if (text === null) return;
    // Throws for a damaged package, so the question below is asked only for a file that could be
    // read.
    const preview = previewImportPackage(text);
    const { createdAt, warnings } = preview;
    brovikAlertAlert(
      'Import Preview',
      lines(
        `Backup ID: ${preview.backupId}`,
        `Version: ${preview.backupVersion}`,
        `Created: ${formatMoment(createdAt) || 'Unknown'}`,
        `Owner: ${preview.ownerName || preview.ownerUid || 'Unknown'}`,
        `Categories: ${namesOf(preview.categories)}`,
        `Contacts: ${preview.contactsCount}`,
        ...(warnings.length ? ['', 'Warnings:', ...warnings.map((text) => `• ${text}`)] : []),
        '',
        'Restore this export package?',
      ),
      [
        { text: 'Cancel', style: 'cancel' },
        { text: 'Restore', onPress: () => void restoreFile(page, owner, text) },
      ],
    );
  });
}

/**
 * Takes the text that was previewed, as the picked file is gone by now. Files are merged; there is
 * no choice to replace.
 */
const restoreFile = (page: SettingsPage, owner: string, text: string) =>
  page.run(failing('Import Failed'), async () => {
    const { backupId, results } = await page.withProgress((onProgress) =>
      restoreImportPackage(owner, text, 'merge', onProgress),
    );
    // Adds up what the modules report: counts of 3, 0 and 12 give 15.
    const incoming = results.reduce((sum, { incomingCount }) => sum + incomingCount, 0);
    brovikAlertAlert(
      'Restore Complete',
      lines(
        `Backup ID: ${backupId}`,
        `Modules: ${namesOf(results.map(({ key }) => key))}`,
        `Incoming items: ${incoming}`,
        'Mode: Merge',
      ),
    );
  });

/**
 * All switches share the one key "categories", since each tap rewrites the whole list.
 */
const enqueue = keyedQueue();

/** One switch after another, so that quick taps don't undo each other. */
export const toggleBackupCategory = (page: SettingsPage, key: BackupCategory): Promise<void> =>
  enqueue('categories', () => toggleCategory(page, key));

async function toggleCategory(page: SettingsPage, key: BackupCategory): Promise<void> {
  const owner = ownId();
  const centre = backupCentre(page);
  // Read when the tap's turn comes, not when it is queued. If two categories are on and both are
  // tapped off, the second tap finds one left, and is refused.
  const selected = centre.getState().preferences?.selectedCategories;
  // Until the preferences are loaded there is no list to change, so a tap has no effect.
  if (!owner || !selected) return;
  const selectedCategories = selected.includes(key)
    ? selected.filter((other) => other !== key)
    : [...selected, key];
  if (!selectedCategories.length) {
    brovikAlertAlert('Backup Categories', 'At least one backup category must remain selected.');
    return;
  }
  try {
    // The page changes only after saving has succeeded. On failure the switch stays as it was, and
    // the queue goes on.
    centre.setState({ preferences: await saveBackupPreferences(owner, { selectedCategories }) });
  } catch (error) {
    console.warn('[BackupCenter] the categories could not be saved', error);
  }
}
