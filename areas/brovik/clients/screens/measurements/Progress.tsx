/*
 * Shows how much of a sheet is filled in, as a ring with a percentage and three figures beside it.
 */
import { StyleSheet, View } from 'react-native';
import { Circle, Svg } from 'react-native-svg';

import { Card } from '@/ui/Card';
import { Text } from '@/ui/Text';
import { spacing, useColors } from '@/ui/theme';

const size = 52;
const width = 5;
/**
 * A stroke is centred on its path, so half of it lies outside: 23.5 + 2.5 = 26, half of the size,
 * and nothing is cut off.
 */
const radius = (size - width) / 2;
const length = 2 * Math.PI * radius;

/** How many fields have a value. */
export function Progress({ count, filled }: { count: number; filled: number }) {
  const colors = useColors();
  // Without the 1, a sheet with no fields would give 0 / 0, which is NaN; now it gives 0. For 9 of
  // 12 it is 0.75, shown as 75%.
  const share = filled / Math.max(count, 1);
  const figures: [label: string, value: number][] = [
    ['Fields', count],
    ['Filled', filled],
    ['Empty', count - filled],
  ];
  // The first circle is the full track, the second the share on top. At 0.75 the dash is about
  // 110.7 of 147.7 long, and the gap is a whole round, so no second dash starts. SVG circles begin
  // at three o'clock; the rotation moves the start to the top.
  return (
    <Card padded={false} style={styles.card}>
      <View style={styles.ring}>
        <Svg width={size} height={size} style={StyleSheet.absoluteFill}>
          {[1, share].map((part, index) => (
            <Circle
              key={index}
              cx={size / 2}
              cy={size / 2}
              r={radius}
              fill="none"
              stroke={index ? colors.accent : colors.pressed}
              strokeWidth={width}
              strokeDasharray={`${length * part} ${length}`}
              transform={`rotate(-90 ${size / 2} ${size / 2})`}
            />
          ))}
        </Svg>
        <Text variant="label" maxFontSizeMultiplier={1}>
          {Math.round(share * 100)}%
        </Text>
      </View>
      {figures.map(([label, value]) => (
        <View key={label} accessible style={styles.figure}>
          <Text variant="heading" accessibilityRole="none">
            {value}
          </Text>
          <Text variant="overline" color="mutedText" numberOfLines={1} maxFontSizeMultiplier={1.2}>
            {label}
          </Text>
        </View>
      ))}
    </Card>
  );
}

const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingVertical: 6,
    paddingHorizontal: spacing.medium,
  },
  ring: { alignItems: 'center', justifyContent: 'center', width: size, height: size },
  figure: { flex: 1, alignItems: 'center' },
});
