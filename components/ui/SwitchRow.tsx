/*
 * Draws a settings row whose whole surface works as one switch, with a small animated toggle at
 * its end. The row is controlled: a press only reports the opposite of the current value, and the
 * knob moves once the parent passes the new one. The toggle takes no presses itself; it just
 * pictures the value.
 */
import { Animated, StyleSheet, View } from 'react-native';

import { Text } from './Text';
import { Touchable } from './Touchable';
import { motion, sizes, spacing, useColors } from './theme';
import { useGlide } from './useGlide';
import { useReducedMotion } from './useReducedMotion';

interface SwitchRowProps {
  title: string;
  note?: string;
  value: boolean;
  /**
   * Gets the value that is wanted, not the one shown: a press on a row that is on calls it with
   * false.
   */
  onChange: (value: boolean) => void;
  disabled?: boolean;
  /** For rows in a Card without padding. */
  inset?: boolean;
}

/**
 * Title, note and state are also given to the touchable, so that a screen reader announces the row
 * as a single switch.
 */
export function SwitchRow({
  title,
  note,
  value,
  onChange,
  disabled = false,
  inset = false,
}: SwitchRowProps) {
  return (
    <Touchable
      accessibilityLabel={title}
      accessibilityHint={note}
      accessibilityRole="switch"
      accessibilityState={{ checked: value, disabled }}
      disabled={disabled}
      onPress={() => onChange(!value)}
      style={[styles.row, inset && styles.inset]}
    >
      <View style={styles.words}>
        <Text variant="strong" color={disabled ? 'disabledText' : 'text'}>
          {title}
        </Text>
        {note && (
          <Text variant="note" color={disabled ? 'disabledText' : 'mutedText'}>
            {note}
          </Text>
        )}
      </View>
      <Toggle isOn={value} isDisabled={disabled} />
    </Touchable>
  );
}

/**
 * The way of the knob inside the track: 46 wide, less 4 of padding on both sides and the knob's
 * own 20, leaves 18. It has to change with any of these sizes.
 */
const travel = 18;

function Toggle({ isOn, isDisabled }: { isOn: boolean; isDisabled: boolean }) {
  const colors = useColors();
  // Where people ask for reduced motion, the knob gets no time to glide.
  const duration = useReducedMotion() ? 0 : motion.quick;
  const translateX = useGlide(isOn ? travel : 0, duration);
  return (
    <View
      style={[
        styles.track,
        { backgroundColor: isOn ? colors.accent : colors.pressed },
        isDisabled && styles.faded,
      ]}
    >
      <Animated.View
        style={[
          styles.knob,
          { backgroundColor: isOn ? colors.onAccent : colors.mutedText },
          { transform: [{ translateX }] },
        ]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.medium,
    minHeight: sizes.header,
    paddingHorizontal: spacing.gutter,
    paddingVertical: 10,
  },
  inset: { paddingHorizontal: 14 },
  words: { flex: 1, gap: 2 },
  track: { flexShrink: 0, width: 46, padding: 4, borderRadius: 14 },
  faded: { opacity: 0.45 },
  knob: { width: 20, height: 20, borderRadius: 10 },
});
