/*
 * Draws a short label in one theme colour on a faint tint of that same colour. Without a `color`
 * it looks muted.
 */
import { StyleSheet, View } from 'react-native';

import { translucent } from '../colors';
import { Text } from '../Text';
import { type Colors, radii, useColors } from '../theme';

interface PillProps {
  /**
   * Kept to one line: a label too long for its room is cut short.
   */
  label: string;
  /** The colour of the state. */
  color?: keyof Colors;
}

/** The state of a record, such as "Ready" or "Unpaid". */
export function Pill({ label, color = 'mutedText' }: PillProps) {
  // Text takes the colour by its key, but the background needs the value behind it, to thin it to
  // 0.12.
  const colors = useColors();
  return (
    <View style={[styles.pill, { backgroundColor: translucent(colors[color], 0.12) }]}>
      <Text variant="overline" color={color} numberOfLines={1} style={styles.label}>
        {label}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  pill: {
    flexShrink: 0,
    justifyContent: 'center',
    minHeight: 26,
    paddingHorizontal: 10,
    borderRadius: radii.round,
  },
  label: { letterSpacing: 0.5, textTransform: 'none' },
});
