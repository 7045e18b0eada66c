/*
 * Draws a still row of bars as decoration, which doesn't react to any sound and is hidden from
 * screen readers.
 */
import { StyleSheet, View } from 'react-native';

import { darkColors } from '@/ui/theme';

/**
 * One bar per number. The tallest equals the row's height of 40, so anything larger would stick
 * out.
 */
const heights = [12, 22, 14, 32, 18, 40, 24, 34, 16, 28, 12];

/** Stands for a voice. */
export const SoundBars = ({ opacity = 1 }: { opacity?: number }) => (
  <View aria-hidden style={[styles.bars, { opacity }]}>
    {heights.map((height, index) => (
      <View key={index} style={[styles.bar, { height }]} />
    ))}
  </View>
);

const styles = StyleSheet.create({
  bars: { flexDirection: 'row', alignItems: 'center', gap: 5, height: 40, marginVertical: 12 },
  bar: { width: 3, borderRadius: 2, backgroundColor: darkColors.accent },
});
