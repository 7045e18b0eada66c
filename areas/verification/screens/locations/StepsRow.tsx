/*
 * Draws the steps of the verification side by side, with a tick for those before the current one
 * and a number for the rest. It depends on nothing but `current`, which counts from 1, the list of
 * steps and the theme.
 */
import { StyleSheet, View } from 'react-native';

import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { spacing, useColors } from '@/ui/theme';
import { sixSteps } from '../sixSteps';

/** Shows the current one of the six steps. */
export function StepsRow({ current }: { current: number }) {
  // The row below is a single accessible element. With `current` 5 a screen reader says 'Step 5 of
  // 6: Your Locations', the title at index 4, instead of going through the numbers and titles one
  // by one.
  const colors = useColors();
  return (
    <View
      accessible
      accessibilityLabel={`Step ${current} of ${sixSteps.length}: ${sixSteps[current - 1]?.title}`}
      style={styles.row}
    >
      {sixSteps.map(({ title }, index) => {
        // Indexes start at 0 and steps at 1. With `current` 5, steps 1 to 4 get a tick, 5 the
        // accent colour and 6 a muted number.
        const number = index + 1;
        const isCurrent = number === current;
        const fill = isCurrent ? colors.accent : colors.raised;
        return (
          <View key={title} style={styles.step}>
            <View style={[styles.mark, { backgroundColor: fill }]}>
              {number < current ? (
                <Icon name="checkmark" size={14} color="accent" />
              ) : (
                <Text
                  variant="caption"
                  color={isCurrent ? 'onAccent' : 'mutedText'}
                  allowFontScaling={false}
                >
                  {number}
                </Text>
              )}
            </View>
            <Text
              variant="caption"
              color={isCurrent ? 'text' : 'mutedText'}
              allowFontScaling={false}
              style={styles.label}
            >
              {title}
            </Text>
          </View>
        );
      })}
    </View>
  );
}

/**
 * The negative margin lets the row reach a little into the padding of the page. The radius of a
 * mark is half its width of 24, which makes it a circle.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', marginHorizontal: -spacing.small },
  step: { flex: 1, alignItems: 'center', gap: spacing.tiny },
  mark: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 24,
    height: 24,
    borderRadius: 12,
  },
  // As small as tab labels, so that six fit in a row.
  label: { fontSize: 9, lineHeight: 12, fontWeight: '500', textAlign: 'center' },
});
