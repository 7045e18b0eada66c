/*
 * Shows how much of the Catalog storage is used and which media limits apply, both read from the
 * catalog slice and never changed here. Figures that have not arrived count as zero, and the texts
 * then say that they are still awaited or set elsewhere. Going back sets the step to 'home', which
 * makes CatalogScreen leave this page.
 */
import { StyleSheet, View } from 'react-native';

import { Banner } from '@/ui/Banner';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { Facts } from '@/ui/records/Facts';
import { Text } from '@/ui/Text';
import { spacing, useColors } from '@/ui/theme';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { catalog } from '../catalog';
import { openStep } from '../entryForm';
import { formatCatalogBytes } from '../works';
import { StepPage } from './entry/StepPage';

/** How much room the media of the works have, and what may be uploaded. */
export function StorageView() {
  const workspace = useWorkspace();
  const colors = useColors();
  const { storage, policy, storageError } = useSlice(catalog, (now) => now);
  // Without storage the empty object lets all three defaults apply, so the sums below work with
  // numbers.
  const { usedBytes = 0, allocatedBytes = 0, remainingBytes = 0 } = storage ?? {};
  // Without an allocation the share is 0, which avoids a division by zero. 300 of 400 bytes give
  // 75, and 500 of 400 would give 125 but are capped at 100, so the bar cannot outgrow its track.
  const share = allocatedBytes ? Math.min(100, Math.round((usedBytes / allocatedBytes) * 100)) : 0;
  const tier = policy?.tier;
  // Zero is treated like a missing limit, so write runs only on a real number. With the writer for
  // seconds, 60 becomes "60s", and without a writer 8 becomes "8".
  const limit = (value: number | undefined, write: (value: number) => string = String) =>
    value ? write(value) : 'Set by CC';
  return (
    <StepPage title="Storage & Media Policy" onBack={() => openStep(workspace, 'home')}>
      <Card style={styles.card}>
        <CardTitle>Your Catalog Storage</CardTitle>
        <View style={[styles.bar, { backgroundColor: colors.pressed }]}>
          <View style={[styles.used, { width: `${share}%`, backgroundColor: colors.accent }]} />
        </View>
        <View style={styles.words}>
          <Text variant="note">{`${formatCatalogBytes(usedBytes)} used`}</Text>
          <Text variant="note" color="mutedText">
            {allocatedBytes
              ? `${formatCatalogBytes(remainingBytes)} remaining`
              : 'Awaiting CC allocation'}
          </Text>
        </View>
      </Card>
      <Card>
        <CardTitle>Current Media Limits</CardTitle>
        <Facts
          facts={[
            { label: 'Maximum pictures / entry', value: limit(tier?.maxPicturesPerEntry) },
            { label: 'Maximum videos / entry', value: limit(tier?.maxVideosPerEntry) },
            {
              label: 'Maximum picture size',
              value: limit(tier?.maxPictureBytes, formatCatalogBytes),
            },
            { label: 'Maximum video size', value: limit(tier?.maxVideoBytes, formatCatalogBytes) },
            {
              label: 'Maximum video duration',
              value: limit(tier?.maxVideoDurationSeconds, (seconds) => `${seconds}s`),
            },
          ]}
        />
      </Card>
      <Text variant="note" color="mutedText">
        These limits are controlled by Ridaviv Ozozaz. Orvanta does not hardcode Catalog media
        allowances.
      </Text>
      {storageError !== '' && <Banner kind="error" message={storageError} />}
    </StepPage>
  );
}

/**
 * The track hides its overflow, which gives the square-ended fill the rounded ends of the track.
 */
const styles = StyleSheet.create({
  card: { gap: spacing.snug },
  bar: { height: 6, borderRadius: 3, overflow: 'hidden' },
  used: { height: 6 },
  words: { flexDirection: 'row', justifyContent: 'space-between' },
});
