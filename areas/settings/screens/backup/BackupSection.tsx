/*
 * Describes the backup section to Settings and draws its content. The rows and preferences come
 * from the backup centre's store, which is loaded on mounting and again when another person signs
 * in. Taps hand the page to the backup actions, and what is shown follows the store, not a local
 * copy.
 */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { formatMoment } from '@/base/dates';
import type { BackupCategory } from '@/base/storage/storedKey';
import { useAppStore } from '@/store/appStore';
import { Card } from '@/ui/Card';
import type { IconName } from '@/ui/Icon';
import { IconTile } from '@/ui/IconTile';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import {
  backupNow,
  exportMyData,
  importMyData,
  restoreLatestBackup,
  toggleBackupCategory,
} from '../../backup/backupActions';
import { backupCentre, loadBackupCentre } from '../../backup/backupCentre';
import { portableModules } from '../../backup/backupModules';
import { SettingGroup } from '../SettingGroup';
import { SettingRow } from '../SettingRow';
import type { Section } from '../sections.types';
import { useIsBusy, useSettings } from '../shell/useSettings';
import { CloudGroup } from './CloudGroup';

/**
 * Content names a function declared further down, which works because function declarations are
 * hoisted; as a const, BackupSection would fail here on loading. With neither `fills` nor `isFor`,
 * the section scrolls and is open to everyone.
 */
export const backupData: Section = {
  id: 'backupData',
  title: 'Backup & Data',
  note: 'Backup, restore, export and import',
  icon: 'cloud-upload-outline',
  tint: 'sage',
  Content: BackupSection,
};

/**
 * The Record type demands an icon for each category, so a new BackupCategory doesn't compile until
 * it has one here.
 */
const categoryIcons: Record<BackupCategory, IconName> = {
  contacts: 'people-outline',
  appPreferences: 'options-outline',
  callHistory: 'call-outline',
  localMessages: 'chatbubbles-outline',
};

function BackupSection() {
  // The page that SettingsScreen provides. The store, the loading and the actions below all take
  // this same object, so they must not be given different pages.
  const page = useSettings();
  const isBusy = useIsBusy();
  // `preferences` may still be missing before loading is done. The switches below then show as
  // off, though nothing has been deselected.
  const { rows, preferences } = useStore(backupCentre(page));
  // Only the id is selected, so a new name or portrait doesn't load the backups again, while
  // another person signing in or out does.
  const userId = useAppStore((state) => state.user?.ovUserId);
  // Each person has backups of their own.
  useEffect(() => void loadBackupCentre(page), [page, userId]);
  // Relies on the newest backup being first in `rows`. With no rows it is undefined, and 'Never'
  // stands in when formatMoment has no text to give.
  const [latest] = rows;
  // While busy this gives undefined instead of a handler, so SettingRow draws the row without a
  // chevron and a tap does nothing. Otherwise the handler drops the press event and passes the
  // page. `typeof backupNow` stands for the signature that these actions share.
  const unlessBusy = (action: typeof backupNow) => (isBusy ? undefined : () => void action(page));
  // The two STATUS rows get no onPress and so show no chevron: they only inform. In the
  // categories, the switch's new value is ignored and just the key is passed on, so
  // toggleBackupCategory has to work out the new state itself. Separators start with the second
  // row, as index 0 has none above it.
  return (
    <>
      <SettingGroup title="BACKUP & DATA CENTER">
        <Card style={styles.hero}>
          <IconTile icon="cloud-upload-outline" tint="sage" size={48} />
          <View style={styles.words}>
            <Text variant="heading">Backup & Data Center</Text>
            <Text variant="note" color="mutedText">
              Protect user-owned Orvanta data through Backup, Restore, Export and Import.
            </Text>
          </View>
        </Card>
      </SettingGroup>
      <SettingGroup
        title="LOCAL BACKUP"
        note="A local backup is lost together with the phone. To be safe, use Export My Data or a cloud backup, too."
      >
        <Card padded={false}>
          <SettingRow
            icon="save-outline"
            label="Backup Now"
            value={isBusy ? 'Working...' : 'Create local backup package'}
            onPress={unlessBusy(backupNow)}
          />
          <SettingRow
            separator
            icon="refresh-outline"
            tint="blue"
            label="Restore Latest Backup"
            value="Preview, merge or replace eligible backup modules"
            onPress={unlessBusy(restoreLatestBackup)}
          />
        </Card>
      </SettingGroup>
      <SettingGroup title="STATUS">
        <Card padded={false}>
          <SettingRow
            icon="archive-outline"
            tint="slate"
            label="Backups Available"
            value={String(rows.length)}
          />
          <SettingRow
            separator
            icon="time-outline"
            tint="slate"
            label="Last Backup"
            value={formatMoment(latest?.createdAt) || 'Never'}
          />
        </Card>
      </SettingGroup>
      <SettingGroup
        title="PORTABLE BACKUP"
        note="An exported file is not encrypted: whoever has it can read your messages. Keep it where only you can open it."
      >
        <Card padded={false}>
          <SettingRow
            icon="download-outline"
            tint="sand"
            label="Export My Data"
            value={isBusy ? 'Working...' : 'Create and share an Orvanta backup file'}
            onPress={unlessBusy(exportMyData)}
          />
          <SettingRow
            separator
            icon="cloud-download-outline"
            tint="mauve"
            label="Import My Data"
            value="Select and restore eligible backup modules"
            onPress={() => void importMyData(page)}
          />
        </Card>
      </SettingGroup>
      <SettingGroup title="BACKUP CATEGORIES">
        <Card padded={false}>
          {portableModules.map(({ key, label }, index) => (
            <SettingRow
              key={key}
              separator={index > 0}
              icon={categoryIcons[key]}
              tint="sage"
              label={label}
              value="Include in portable backup"
              toggleValue={preferences?.selectedCategories.includes(key) ?? false}
              onToggle={() => void toggleBackupCategory(page, key)}
            />
          ))}
        </Card>
      </SettingGroup>
      <CloudGroup />
    </>
  );
}

/**
 * `words` takes the width that the icon leaves, so that long text wraps beside it and doesn't run
 * out of the card.
 */
const styles = StyleSheet.create({
  hero: { flexDirection: 'row', alignItems: 'center', gap: spacing.medium },
  words: { flex: 1, gap: spacing.tiny },
});
