/*
 * Draws the cloud backup rows of the settings from the account and preferences in the store that
 * backupCentre gives for the page. The rows keep no state: a press hands the page to one of the
 * cloud actions, and a change in that store redraws them. The account decides what shows: without
 * one there are only the account row and the auto backup switch, any account adds the disconnect
 * row, a connected one adds the upload, and a connected Google one adds the restore as well. The
 * email sheet is always mounted here and takes its visibility from a store of its own.
 */
import { useStore } from 'zustand';

import type { BackupAccountIdentity } from '@/contract/backup';
import { Card } from '@/ui/Card';
import { backupCentre } from '../../backup/backupCentre';
import { backupProviderLabel } from '../../backup/cloud/backupAccount';
import {
  backupToCloudNow,
  chooseBackupAccount,
  removeBackupAccount,
  restoreFromCloud,
  toggleAutoBackup,
} from '../../backup/cloud/cloudActions';
import { SettingGroup } from '../SettingGroup';
import { SettingRow } from '../SettingRow';
import { useIsBusy, useSettings } from '../shell/useSettings';
import { EmailSheet } from './EmailSheet';

function describe({ provider, email, status }: BackupAccountIdentity): string {
  const parts = [backupProviderLabel(provider), email];
  // Other statuses add no words, so a connected account ends with its email.
  if (status === 'pending') parts.push('Verification pending');
  // An empty label or email drops out here, so no separator is left hanging.
  return parts.filter(Boolean).join(' · ');
}

export function CloudGroup() {
  const page = useSettings();
  // While busy, the upload and restore rows lose their onPress and cannot start a second run. The
  // other rows stay live.
  const isBusy = useIsBusy();
  const { account, preferences } = useStore(backupCentre(page));
  // Without an account this is false, which lets the rows below read account.provider without a
  // check of their own.
  const isConnected = account?.status === 'connected';
  const label = backupProviderLabel(account?.provider);
  return (
    <SettingGroup
      title="CLOUD BACKUP"
      note="A cloud backup is not encrypted by Orvanta: whoever can open the account can read your messages. To restore one from OneDrive or an email, save its file on this phone and choose Import My Data."
    >
      <Card padded={false}>
        <SettingRow
          icon="cloud-outline"
          tint="blue"
          label="Cloud Backup Account"
          value={account ? describe(account) : 'Not connected'}
          onPress={() => chooseBackupAccount(page)}
        />
        {isConnected && (
          <SettingRow
            separator
            icon="cloud-upload-outline"
            tint="sage"
            label="Back Up to Cloud Now"
            value={isBusy ? 'Working...' : `Use ${label} backup destination`}
            onPress={isBusy ? undefined : () => void backupToCloudNow(page)}
          />
        )}
        {isConnected && account.provider === 'google' && (
          <SettingRow
            separator
            icon="cloud-download-outline"
            tint="mauve"
            label={`Restore from ${label}`}
            value="Preview restore choice: merge or replace"
            onPress={isBusy ? undefined : () => restoreFromCloud(page)}
          />
        )}
        {account && (
          <SettingRow
            separator
            danger
            icon="unlink-outline"
            label="Disconnect Backup Account"
            value="Backup identity only — Orvanta login is unaffected"
            onPress={() => removeBackupAccount(page)}
          />
        )}
        <SettingRow
          separator
          icon="repeat-outline"
          tint="slate"
          label="Auto Backup"
          value="Runs only when governed backup cadence is available"
          toggleValue={preferences?.autoBackupEnabled ?? false}
          onToggle={(isOn) => void toggleAutoBackup(page, isOn)}
        />
      </Card>
      <EmailSheet />
    </SettingGroup>
  );
}
