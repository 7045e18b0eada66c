/*
 * Draws a box that names the current step of some long work, with a percentage and a bar if the
 * share is known. It keeps no state and shows just what it is given.
 */
import { StyleSheet, View } from 'react-native';

import { Text } from '@/ui/Text';
import { elevation, radii, spacing, useColors } from '@/ui/theme';

/**
 * `percent` is used as the bar's width too, so it is meant to lie between 0 and 100. It is
 * compared with undefined because 0 is a known value: it shows "0 %" and an empty track.
 */
interface WorkProgressProps {
  step: string;
  /** If it is known. */
  percent?: number;
}

/** How far long work is. */
export function WorkProgress({ step, percent }: WorkProgressProps) {
  const colors = useColors();
  return (
    <View
      accessible
      accessibilityRole="progressbar"
      accessibilityLabel={step}
      aria-valuenow={percent}
      style={[styles.box, { backgroundColor: colors.raised }]}
    >
      <View style={styles.line}>
        <Text variant="label" style={styles.step}>
          {step}
        </Text>
        {percent !== undefined && (
          <Text variant="label" color="mutedText" style={styles.percent}>
            {percent} %
          </Text>
        )}
      </View>
      {percent !== undefined && (
        <View style={[styles.track, { backgroundColor: colors.pressed }]}>
          <View style={[styles.bar, { width: `${percent}%`, backgroundColor: colors.accent }]} />
        </View>
      )}
    </View>
  );
}

/**
 * Digits of equal width keep the number from shifting as it counts up. The track clips whatever
 * would reach past its rounded ends.
 */
const styles = StyleSheet.create({
  box: {
    gap: spacing.small,
    paddingHorizontal: 14,
    paddingVertical: spacing.snug,
    borderRadius: radii.large,
    boxShadow: elevation.floating,
  },
  line: { flexDirection: 'row', gap: spacing.small },
  step: { flex: 1 },
  percent: { fontVariant: ['tabular-nums'] },
  track: { height: 4, borderRadius: 2, overflow: 'hidden' },
  bar: { height: '100%', borderRadius: 2 },
});
