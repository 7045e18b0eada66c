/*
 * Draws a card of labelled values that wrap into lines of two or three, some of them pressable.
 * The length of each value, multiplied by the phone's letter scale, decides both the width of its
 * cell and the size of its letters. The container has the border colour and the cells the surface
 * colour, so the gaps of one between them look like thin lines.
 */
import { StyleSheet, useWindowDimensions, View } from 'react-native';

import { Card } from '@/ui/Card';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { type Colors, spacing, useColors } from '@/ui/theme';
import { useIsNarrow } from '@/ui/useIsNarrow';

interface Figure {
  /**
   * Also the React key of the cell, so two figures of one card must not share a label.
   */
  label: string;
  value: number | string;
  color?: keyof Colors;
  onPress?: () => void;
}

interface FiguresProps {
  figures: readonly Figure[];
  /** Two for amounts. */
  perLine?: 2 | 3;
  /** False until the records are there. */
  isKnown?: boolean;
}

export function Figures({ figures, perLine = 3, isKnown = true }: FiguresProps) {
  const colors = useColors();
  // A third of a line is too little for a long word in large letters.
  const areWide = useIsNarrow(290) || perLine === 2;
  const { fontScale } = useWindowDimensions();
  return (
    <Card padded={false}>
      <View style={[styles.figures, { backgroundColor: colors.border }]}>
        {figures.map(({ label, value, color, onPress }) => {
          // Long amounts take more room and smaller letters: none goes on in a second line.
          const length = String(value).length * fontScale;
          // At scale 1, a value of 9 characters keeps the narrow cell and gets the smaller
          // letters, as 9 is over 7. With 10 it gets the wide cell, where the large letters fit
          // again up to 12. At scale 1.5, 7 characters count as 10.5 and are wide already.
          const isWide = areWide || length > 9;
          const style = [styles.figure, isWide && styles.wide, { backgroundColor: colors.surface }];
          const words = (
            <>
              <Text
                variant={length > (isWide ? 12 : 7) ? 'strong' : 'heading'}
                accessibilityRole="none"
                color={color}
              >
                {isKnown ? value : '—'}
              </Text>
              <Text variant="caption" color="mutedText">
                {label}
              </Text>
            </>
          );
          return onPress ? (
            <Touchable key={label} onPress={onPress} style={style}>
              {words}
            </Touchable>
          ) : (
            <View key={label} accessible style={style}>
              {words}
            </View>
          );
        })}
      </View>
    </Card>
  );
}

/**
 * Three cells of 30% fit in a line and a fourth doesn't; of the wide ones two fit. They grow to
 * fill what is left, so a single last cell takes the whole line.
 */
const styles = StyleSheet.create({
  figures: { flexDirection: 'row', flexWrap: 'wrap', gap: 1 },
  figure: { flexGrow: 1, flexBasis: '30%', padding: spacing.snug },
  wide: { flexBasis: '45%' },
});
