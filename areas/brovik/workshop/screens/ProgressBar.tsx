/*
 * Draws a thin track with an accent fill as wide as the given percentage; the track's hidden
 * overflow clips a fill above 100 at its edge.
 */
import { StyleSheet, View } from 'react-native';

import { useColors } from '@/ui/theme';

/** How much is done. Say it in words too. */
export function ProgressBar({ percent }: { percent: number }) {
  const colors = useColors();
  return (
    <View aria-hidden style={[styles.bar, { backgroundColor: colors.pressed }]}>
      <View style={[styles.bar, { width: `${percent}%`, backgroundColor: colors.accent }]} />
    </View>
  );
}

const styles = StyleSheet.create({ bar: { height: 6, borderRadius: 3, overflow: 'hidden' } });
