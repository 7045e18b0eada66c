import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { isInCapitals } from '@/ui/capitals';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';

interface BlockProps {
  /** In capitals for the console's main parts. */
  title: string;
  /** At the right, such as how many there are. */
  note?: string;
  children?: ReactNode;
}

/** One part of the console below its title. */
export const Block = ({ title, note, children }: BlockProps) => (
  <View style={styles.block}>
    <View style={styles.head}>
      {isInCapitals(title) ? (
        <SectionLabel style={styles.title}>{title}</SectionLabel>
      ) : (
        <Text variant="label" color="softText" accessibilityRole="header" style={styles.title}>
          {title}
        </Text>
      )}
      {Boolean(note) && (
        <Text variant="caption" color="mutedText">
          {note}
        </Text>
      )}
    </View>
    {children}
  </View>
);

const styles = StyleSheet.create({
  block: { gap: 10, marginTop: spacing.small },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  title: { flex: 1 },
});
