/*
 * Lists facts about the app and its storage, each with a status word, and offers to reset the app
 * on this phone. The app's version and environment are fixed when the module loads, while the two
 * backup rows follow a store that is filled by a check each time the section opens. The reset
 * button doesn't reset anything itself: it sets `asked`, and `ConfirmOverlay` puts the question.
 */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { cipherName } from '@/base/crypto/deviceKeys';
import { IS_ORVANTA_PRODUCTION } from '@/config/environment';
import { application } from '@/platform/app/application';
import { useAppStore } from '@/store/appStore';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { translucent } from '@/ui/colors';
import { ListRow } from '@/ui/ListRow';
import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import { backupChecks, checkBackups } from '../../backup/backupChecks';
import { leavingTask } from '../../leaving';
import { SettingGroup } from '../SettingGroup';
import type { Section } from '../sections.types';
import { useSettings } from '../shell/useSettings';

export const technical: Section = {
  id: 'technical',
  title: 'Technical',
  note: 'Device, calls, ringtone and diagnostics',
  icon: 'hardware-chip-outline',
  tint: 'slate',
  Content: TechnicalSection,
};

const { version, build } = application;

function TechnicalSection() {
  const page = useSettings();
  const { isBusy: isLeaving } = useTaskOf(page.tasks, leavingTask);
  const backups = useBackupChecks();
  // Each entry is a label, a value and a status, and the label is also the row's key. A version
  // 2.1 with build 45 reads "2.1 · Build 45"; without a build it is just "2.1", and without a
  // version it starts with "unknown".
  const facts: [label: string, value: string, status: string][] = [
    [
      'App Version',
      (version ?? 'unknown') + (build ? ` · Build ${build}` : ''),
      IS_ORVANTA_PRODUCTION ? 'PRODUCTION' : 'DEVELOPMENT',
    ],
    ['Encryption', cipherName, 'ACTIVE'],
    ['Cloud Storage', 'Supabase Storage', 'ACTIVE'],
    ['Local Storage', 'Device storage', 'ACTIVE'],
    ['Local Backup', 'On-device backup', backups.local],
    ['Cloud Backup', 'Remote backup', backups.cloud],
  ];
  return (
    <>
      <SettingGroup title="SYSTEM STATUS">
        <Card padded={false}>
          {facts.map(([label, value, status], index) => (
            <ListRow
              key={label}
              inset
              separator={index > 0}
              title={label}
              note={value}
              trailing={<Status word={status} />}
            />
          ))}
        </Card>
      </SettingGroup>
      <Button
        compact
        kind="dangerLink"
        label="Reset Orvanta on This Device"
        disabled={isLeaving}
        onPress={() => page.store.setState({ asked: 'wipe' })}
      />
    </>
  );
}

/** Checks anew each time that the section opens. */
function useBackupChecks() {
  // The store is a dependency of the effect below, so it has to stay the same from one render to
  // the next. A new one each time would start the checks over and over.
  const checks = backupChecks(useSettings());
  const owner = useAppStore((state) => state.user?.ovUserId ?? '');
  // A check belongs to one owner. If the user changes or the section closes before the answer
  // comes, the cleanup clears `isCurrent` and the results are dropped, so one account's state
  // isn't shown for another.
  useEffect(() => {
    let isCurrent = true;
    void checkBackups(owner).then((results) => isCurrent && checks.setState(results));
    return () => {
      isCurrent = false;
    };
  }, [checks, owner]);
  // Shows what the store holds already until the new results arrive, and draws the section again
  // when they do.
  return useStore(checks);
}

function Status({ word }: { word: string }) {
  const { accent, danger, warning } = useColors();
  // The status word itself picks the colour. "ACTIVE" gets the accent and "UNAVAILABLE" the danger
  // colour; other words, such as "DEVELOPMENT", fall through to the warning colour. Changing the
  // wording of a status therefore changes its colour too. The background is the same colour at an
  // eighth of its strength.
  const color = { ACTIVE: accent, UNAVAILABLE: danger }[word] ?? warning;
  return (
    <View style={[styles.status, { backgroundColor: translucent(color, 1 / 8) }]}>
      <Text variant="overline" style={{ color }}>
        {word}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  status: {
    paddingHorizontal: spacing.small,
    paddingVertical: spacing.tiny,
    borderRadius: radii.small,
  },
});
