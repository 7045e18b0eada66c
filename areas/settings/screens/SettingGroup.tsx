/*
 * Stacks a caption, an optional note and the given cards in one column, so that groups in Settings
 * share the same spacing.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';

interface SettingGroupProps {
  title: string;
  /** What the group is about. */
  note?: string;
  children: ReactNode;
}

/** Cards that belong together, below a caption. */
export const SettingGroup = ({ title, note, children }: SettingGroupProps) => (
  <View style={styles.group}>
    <SectionLabel>{title}</SectionLabel>
    {note && (
      <Text variant="note" color="mutedText">
        {note}
      </Text>
    )}
    {children}
  </View>
);

/**
 * The gap parts caption, note and cards alike; the margin sets the group off from what stands
 * above.
 */
const styles = StyleSheet.create({ group: { gap: 10, marginTop: spacing.small } });
