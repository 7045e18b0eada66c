/*
 * Draws a count as a small round badge in a theme colour, or nothing at all.
 */
import { StyleSheet, View } from 'react-native';

import { Text } from './Text';
import { type Colors, useColors } from './theme';

interface CountBadgeProps {
  /** Nothing is drawn for 0. */
  count: number;
  color?: keyof Colors;
  /** What is counted, for screen readers. */
  label?: string;
}

export function CountBadge({ count, color = 'badge', label }: CountBadgeProps) {
  const colors = useColors();
  // Negative counts draw nothing either. This comes after `useColors`, as hooks must run on every
  // render.
  if (count <= 0) return null;
  // With a label, screen readers get the exact number: 120 is drawn as "99+" but read with its
  // full count.
  return (
    <View
      {...(label && { role: 'img', 'aria-label': `${count} ${label}` })}
      style={[styles.badge, { backgroundColor: colors[color] }]}
    >
      <Text variant="caption" color="onBadge" maxFontSizeMultiplier={1.2} style={styles.number}>
        {count > 99 ? '99+' : count}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  badge: {
    flexShrink: 0,
    alignItems: 'center',
    justifyContent: 'center',
    minWidth: 20,
    minHeight: 20,
    paddingHorizontal: 5,
    borderRadius: 10,
  },
  number: { fontSize: 11, fontWeight: '700' },
});
