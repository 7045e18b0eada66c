/*
 * Draws a row of numbered marks for a form's steps and lets a press return to a finished one. It
 * holds no state: the caller passes the open step and changes it in onOpen. Each mark is done,
 * open or still to come, purely by comparing its number with the open one, and this decides its
 * fill, its content and whether it can be pressed.
 */
import { StyleSheet, View } from 'react-native';

import { translucent } from '@/ui/colors';
import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { sizes, spacing, useColors } from '@/ui/theme';

interface StepMarksProps {
  /**
   * Each name is also the key of its mark, so no two steps may share one.
   */
  names: readonly string[];
  /** From 1. */
  open: number;
  /** For the steps before the open one. */
  onOpen: (step: number) => void;
}

/** The steps of a long form by their numbers and names. A press leads back to an earlier one. */
export function StepMarks({ names, open, onOpen }: StepMarksProps) {
  const colors = useColors();
  return (
    <View style={styles.bar}>
      {names.map((name, index) => {
        // Counts from 1 like open does. With step 3 open, 1 and 2 are done and show a check mark,
        // 3 is filled with the accent colour, and 4 onwards show their numbers on a plain ground.
        const step = index + 1;
        const isDone = step < open;
        const isOpen = step === open;
        const fill = isOpen
          ? colors.accent
          : isDone
            ? translucent(colors.accent, 0.16)
            : colors.raised;
        // Only finished steps react to a press, so nobody can skip ahead past the "Next" button.
        // The open step is disabled as well, but aria-current tells screen readers where they are.
        return (
          <Touchable
            key={name}
            accessibilityLabel={`Step ${step}: ${name}`}
            aria-current={isOpen ? 'step' : undefined}
            disabled={!isDone}
            feedback="fade"
            onPress={() => onOpen(step)}
            style={styles.step}
          >
            <View style={[styles.mark, { backgroundColor: fill }]}>
              {isDone ? (
                <Icon name="checkmark" size={14} color="accent" />
              ) : (
                <Text
                  variant="caption"
                  color={isOpen ? 'onAccent' : 'mutedText'}
                  maxFontSizeMultiplier={1.2}
                >
                  {step}
                </Text>
              )}
            </View>
            <Text
              variant="overline"
              color={isOpen ? 'text' : 'mutedText'}
              numberOfLines={1}
              maxFontSizeMultiplier={1}
              style={styles.name}
            >
              {name}
            </Text>
          </Touchable>
        );
      })}
    </View>
  );
}

/**
 * Half of 26 as the radius makes the mark a circle. Its size is fixed, which is why the number
 * inside may grow only a little with the system's font size. The minimum height keeps the whole
 * step large enough to touch although the mark is small.
 */
const styles = StyleSheet.create({
  bar: { flexDirection: 'row', paddingHorizontal: spacing.small, paddingVertical: spacing.small },
  step: { flex: 1, alignItems: 'center', gap: 2, minHeight: sizes.touch },
  mark: {
    width: 26,
    height: 26,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 13,
  },
  name: { letterSpacing: 0, textTransform: 'none' },
});
