/*
 * Carries out what the person chooses about cloud backups in the settings: connecting, sending,
 * restoring, disconnecting and switching automatic backups. Connecting, sending and restoring go
 * through page.run with a failure handler that has its own title, so these steps can simply throw.
 * After the account changes it is loaded again, because other actions here read it from the shared
 * state of the backup centre and not from the server.
 */
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { HAS_AUTOMATIC_BACKUPS } from '@/config/backups';
import type { SettingsPage } from '../../settingsPage';
import { confirmReplacing, failing, lines } from '../backupAlerts';
import { backupCentre, loadBackupAccount, ownId } from '../backupCentre';
import type { RestoreMode } from '../backupModules';
import { saveBackupPreferences } from '../backupPreferences';
import { backupProviderLabel, disconnectBackupAccount } from './backupAccount';
import {
  OtherPhonesBackup,
  prepareAutomaticBackups,
  restoreProCloudBackupLatest,
  sendProCloudBackupNow,
} from './cloudBackups';
import { cloudOf, connectGoogleDriveBackup, connectMicrosoftOneDriveBackup } from './connectCloud';
import { openEmailConnection } from './emailConnection';
import { getGoogleDriveProviderCapability } from './googleDrive';

/**
 * Without an owner no dialog opens. Each button starts a flow of its own, and the function returns
 * before any of them is done.
 */
export function chooseBackupAccount(page: SettingsPage): void {
  if (!ownId()) return;
  brovikAlertAlert(
    'Cloud Backup Account',
    'Choose the backup provider. This identity is separate from Orvanta App Auth.',
    [
      { text: 'Google', onPress: () => void connectGoogle(page) },
      { text: 'Apple / iCloud', onPress: explainApple },
      { text: 'Microsoft / OneDrive', onPress: () => void connectMicrosoft(page) },
      { text: 'Email', onPress: () => openEmailConnection(page) },
      { text: 'Cancel', style: 'cancel' },
    ],
  );
}

const explainApple = () =>
  brovikAlertAlert(
    `${backupProviderLabel('apple')} Backup`,
    'Provider authorization is not configured on this build yet. Orvanta will use provider authorization, not your provider password, when enabled.',
  );

/**
 * With no email this is empty, so the sentence ends in "connected" without a loose "to".
 */
const to = (email: string) => (email ? ` to ${email}` : '');

const connectGoogle = (page: SettingsPage) =>
  page.run(failing('Google Drive Connection Failed'), async () => {
    // Asked before the sign-in, so the person isn't sent to Google when the connection can't work.
    // The reason is thrown to reach the failure handler.
    const { available, reason } = await getGoogleDriveProviderCapability();
    if (!available) throw new Error(reason ?? 'Google Drive backup is unavailable');
    const { email } = await connectGoogleDriveBackup(ownId());
    // Before the success message, so that the page shows the new account behind it.
    await loadBackupAccount(page);
    brovikAlertAlert(
      'Google Drive Connected',
      `Backup Account connected${to(email)}. Orvanta login was not changed and Google Drive access is limited to Orvanta app data.`,
    );
  });

const connectMicrosoft = (page: SettingsPage) =>
  page.run(failing('Microsoft OneDrive Connection Failed'), async () => {
    const { email } = await connectMicrosoftOneDriveBackup(ownId());
    await loadBackupAccount(page);
    brovikAlertAlert(
      'Microsoft OneDrive Connected',
      `Backup Account connected${to(email)}. Orvanta login was not changed and OneDrive access is limited to Orvanta's application folder.`,
    );
  });

/**
 * The first call leaves replacesOthers false. If the cloud holds a backup from another phone,
 * sending fails with OtherPhonesBackup, the person is asked, and a second call with true
 * overwrites it.
 */
export async function backupToCloudNow(page: SettingsPage, replacesOthers = false): Promise<void> {
  const owner = ownId();
  if (!owner) return;
  await page.run(failing('Cloud Backup Failed'), async () => {
    try {
      // The person is here and pressed the button, so the sign-in may ask them. Automatic backups
      // leave mayAsk out.
      const { backupId, destination } = await page.withProgress((onProgress) =>
        sendProCloudBackupNow(owner, { mayAsk: true, replacesOthers, onProgress }),
      );
      brovikAlertAlert(
        'Cloud Backup Complete',
        `Backup ${backupId} was delivered to ${destination}. Orvanta did not retain the email backup package.`,
      );
    } catch (error) {
      // Only this error has a question to ask; the others go on to the failure handler.
      if (!(error instanceof OtherPhonesBackup)) throw error;
      // Doesn't wait for an answer. This run ends with the dialog open, and agreeing starts a new
      // one.
      confirmOverwriting(error, () => void backupToCloudNow(page, true));
    }
  });
}

const confirmOverwriting = ({ cloud }: OtherPhonesBackup, replace: () => void) =>
  brovikAlertAlert(
    'Replace the Earlier Backup?',
    lines(
      `${cloud} has a backup that was not made on this phone.`,
      '',
      'If you replace it before you have restored it, what only that backup holds will be lost.',
    ),
    [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Replace', style: 'destructive', onPress: replace },
    ],
  );

export function restoreFromCloud(page: SettingsPage): void {
  const restore = (mode: RestoreMode) => void restoreLatest(page, mode);
  brovikAlertAlert(
    'Restore Google Drive Backup',
    'Restore the latest Orvanta backup from Google Drive?',
    [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Merge', onPress: () => restore('merge') },
      {
        text: 'Replace',
        style: 'destructive',
        // Merging starts at once, but replacing removes what the backup doesn't have, so it takes
        // a second confirmation.
        onPress: () => confirmReplacing(null, () => restore('replace')),
      },
    ],
  );
}

const restoreLatest = (page: SettingsPage, mode: RestoreMode) =>
  page.run(failing('Cloud Restore Failed'), async () => {
    // Both modes take this path, and the mode returns in the message, as in "restored by merge".
    const { backupId } = await page.withProgress((onProgress) =>
      restoreProCloudBackupLatest(ownId(), mode, onProgress),
    );
    brovikAlertAlert('Cloud Restore Complete', `Backup ${backupId} restored by ${mode}.`);
  });

export function removeBackupAccount(page: SettingsPage): void {
  const { account } = backupCentre(page).getState();
  if (!account) return;
  const disconnect = async () => {
    // The cloud comes first, while the account is still known. A provider without a cloud of its
    // own, such as email, skips this step. signOut doesn't fail, so the server is told in any
    // case, and the account is loaded last to show the result.
    await cloudOf(account.provider)?.signOut();
    await disconnectBackupAccount();
    await loadBackupAccount(page);
  };
  brovikAlertAlert(
    'Disconnect Backup Account',
    'Disconnect this backup-only account from this Orvanta installation?',
    [
      { text: 'Cancel', style: 'cancel' },
      {
        text: 'Disconnect',
        style: 'destructive',
        // This doesn't go through page.run, so a failure is written to the console and opens no
        // dialog.
        onPress: () =>
          void disconnect().catch((error) =>
            console.warn('[BackupCenter] the account could not be disconnected', error),
          ),
      },
    ],
  );
}

/**
 * Switching on needs a connected account, the feature itself and a successful preparation.
 * Switching off skips all of these, so it stays possible after the account is gone.
 */
export async function toggleAutoBackup(page: SettingsPage, enabled: boolean): Promise<void> {
  const owner = ownId();
  if (!owner) return;
  const centre = backupCentre(page);
  // No account at all also counts as not connected.
  if (enabled && centre.getState().account?.status !== 'connected') {
    brovikAlertAlert(
      'Backup Account Required',
      'Connect and verify a supported backup account before enabling Automatic Backup.',
    );
    return;
  }
  if (enabled && !HAS_AUTOMATIC_BACKUPS) {
    brovikAlertAlert('Automatic Backup Unavailable', 'Automatic backup is currently unavailable.');
    return;
  }
  const save = async () => {
    try {
      const preferences = await saveBackupPreferences(owner, { autoBackupEnabled: enabled });
      // Takes the preferences as they were stored, and only after the write. If that fails, the
      // page keeps showing the old value.
      centre.setState({ preferences });
    } catch (error) {
      console.warn('[BackupCenter] the automatic backup could not be changed', error);
    }
  };
  if (!enabled) return save();
  await page.run(failing('Automatic Backup Unavailable'), async () => {
    // Must come before save: when the preparation fails, the setting stays off, and no automatic
    // backup is attempted that couldn't work.
    await prepareAutomaticBackups(owner);
    await save();
  });
}
