/*
 * Draws the dial keys in four rows of three and hands each pressed key to its user as a
 * one-character string. It keeps no state and plays no tone: that is left to the onPress it is
 * given.
 */
import { StyleSheet, View } from 'react-native';

import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';

/**
 * Spreading splits each string into its keys: '*0#' becomes '*', '0' and '#'.
 */
const rows = ['123', '456', '789', '*0#'].map((row) => [...row]);

/**
 * Words for a screen reader; a digit has no entry and is read as itself.
 */
const spokenKeys: Record<string, string> = { '*': 'Star', '#': 'Hash' };

interface DialKeysProps {
  onPress: (key: string) => void;
  /** The zero then shows a small plus. */
  onLongPressZero?: () => void;
  /** For little height. */
  isFlat?: boolean;
}

/** The twelve keys of a telephone. */
export function DialKeys({ onPress, onLongPressZero, isFlat = false }: DialKeysProps) {
  const colors = useColors();
  return (
    <View style={[styles.keys, isFlat && styles.flatKeys]}>
      {rows.map((row) => (
        <View key={row.join('')} style={styles.row}>
          {row.map((key) => {
            // Holds the handler itself, not true: for the zero it is onLongPressZero or undefined,
            // for the other keys false. That is why it can be passed on as onLongPress below,
            // where false becomes undefined.
            const hasPlus = key === '0' && onLongPressZero;
            return (
              <Touchable
                key={key}
                accessibilityLabel={spokenKeys[key] ?? key}
                accessibilityHint={hasPlus ? 'Hold for plus' : undefined}
                onPress={() => onPress(key)}
                onLongPress={hasPlus || undefined}
                style={[styles.key, isFlat && styles.flatKey, { backgroundColor: colors.raised }]}
              >
                <Text variant="figure" maxFontSizeMultiplier={1.2}>
                  {key}
                </Text>
                {hasPlus && (
                  <Text
                    variant="caption"
                    color="mutedText"
                    maxFontSizeMultiplier={1}
                    style={[styles.plus, isFlat && styles.flatPlus]}
                  >
                    +
                  </Text>
                )}
              </Touchable>
            );
          })}
        </View>
      ))}
    </View>
  );
}

/**
 * Flat keys are wider but lower, 48 instead of 68, which saves 80 points over the four rows,
 * besides the smaller gaps.
 */
const styles = StyleSheet.create({
  keys: { alignSelf: 'center', gap: spacing.snug },
  flatKeys: { gap: spacing.small },
  row: { flexDirection: 'row', gap: spacing.large },
  key: {
    width: 68,
    height: 68,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.round,
  },
  flatKey: { width: 76, height: 48 },
  plus: { position: 'absolute', bottom: 6 },
  flatPlus: { right: 14, bottom: 16 },
});
