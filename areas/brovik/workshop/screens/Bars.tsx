/*
 * Draws a row of columns whose heights compare the given values with the highest among them, with
 * the ready-made text above each column and its label below. Labels double as React keys, so two
 * bars must not share one.
 */
import { StyleSheet, View } from 'react-native';

import { Text } from '@/ui/Text';
import { spacing, useColors } from '@/ui/theme';

interface BarsProps {
  /** The last one is of now. */
  bars: readonly { label: string; value: number; text: string }[];
}

const height = 96;
/**
 * Keeps a column visible when its share of the full height would round away to almost nothing.
 */
const least = 4;

/** Columns of one figure over time. */
export function Bars({ bars }: BarsProps) {
  const colors = useColors();
  // The 1 keeps the divisor above zero for an empty list or one of zeros. For values 5 and 20 the
  // columns become 5 / 20 * 96 = 24 and 96 high; a 0 gets the least height, 4, in the pressed
  // colour.
  const highest = Math.max(...bars.map(({ value }) => value), 1);
  return (
    <View style={styles.bars}>
      {bars.map(({ label, value, text }, index) => (
        <View key={label} accessible accessibilityLabel={`${label}: ${text}`} style={styles.column}>
          <Text variant="caption" color="mutedText" numberOfLines={1} adjustsFontSizeToFit>
            {text}
          </Text>
          <View
            style={[
              styles.bar,
              {
                height: Math.max((value / highest) * height, least),
                backgroundColor: index === bars.length - 1 ? colors.pending : colors.accent,
              },
              value === 0 && { backgroundColor: colors.pressed },
            ]}
          />
          <Text variant="caption" color="mutedText" numberOfLines={1}>
            {label}
          </Text>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  bars: { flexDirection: 'row', alignItems: 'flex-end', gap: spacing.small },
  column: { flex: 1, minWidth: 0, alignItems: 'center', gap: spacing.tiny },
  bar: { width: '100%', borderRadius: 4 },
});
