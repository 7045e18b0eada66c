import type { ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';

import { Text } from '../Text';
import { type Colors, spacing, useColors } from '../theme';

export interface Fact {
  label: string;
  /** Words, or a text that changes by itself. */
  value: string | ReactElement;
  color?: keyof Colors;
}

interface FactsProps {
  facts: readonly Fact[];
  /** What counts, after a line. */
  total?: Fact;
  /** For many charges. */
  tight?: boolean;
}

/** Labels at the left, what they stand for at the right. */
export function Facts({ facts, total, tight = false }: FactsProps) {
  const colors = useColors();
  return (
    <View>
      {/* Measurements and charges may bear one name twice. */}
      {facts.map(({ label, value, color }, index) => (
        <View key={index} accessible style={[styles.fact, tight && styles.tight]}>
          <Text variant="note" color="mutedText" style={styles.label}>
            {label}
          </Text>
          <Text variant="label" color={color} style={styles.value}>
            {value}
          </Text>
        </View>
      ))}
      {total && (
        <View accessible style={[styles.fact, styles.total, { borderColor: colors.border }]}>
          <Text variant="strong" style={styles.label}>
            {total.label}
          </Text>
          <Text variant="heading" accessibilityRole="none" color={total.color} style={styles.value}>
            {total.value}
          </Text>
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  fact: {
    flexDirection: 'row',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    gap: spacing.medium,
    minHeight: 32,
    paddingVertical: 6,
  },
  tight: { minHeight: 24, paddingVertical: 2 },
  total: { marginTop: 6, paddingTop: spacing.snug, borderTopWidth: 1 },
  label: { flexShrink: 1 },
  // A long value wraps rather than press its label flat.
  value: { flexShrink: 1, maxWidth: '70%', textAlign: 'right' },
});
