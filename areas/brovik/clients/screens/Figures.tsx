import { StyleSheet, View } from 'react-native';

import { Card } from '@/ui/Card';
import { Text } from '@/ui/Text';
import { spacing, useColors } from '@/ui/theme';

/** In letters. "₦47,812.50" wouldn't fit on a narrow phone, and browsers can't shrink it. */
const longest = 8;

/** A few figures side by side, each above what it counts. */
export function Figures({
  figures,
  isKnown = true,
}: {
  figures: readonly [label: string, value: string | number][];
  /** False until the records are there. */
  isKnown?: boolean;
}) {
  const colors = useColors();
  return (
    <Card padded={false} style={styles.card}>
      {figures.map(([label, value], index) => (
        <View
          key={label}
          accessible
          style={[styles.figure, index > 0 && { borderLeftWidth: 1, borderColor: colors.border }]}
        >
          <Text
            variant={String(value).length > longest ? 'label' : 'heading'}
            accessibilityRole="none"
            numberOfLines={1}
            adjustsFontSizeToFit
          >
            {isKnown ? value : '—'}
          </Text>
          <Text variant="caption" color="mutedText" numberOfLines={1} maxFontSizeMultiplier={1.15}>
            {label}
          </Text>
        </View>
      ))}
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { flexDirection: 'row' },
  figure: { flex: 1, minWidth: 0, paddingVertical: spacing.snug, paddingHorizontal: 10 },
});
