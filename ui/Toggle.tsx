/*
 * Draws a track with a knob that glides between its two ends when `isOn` changes. The colours
 * switch at once; only the position is animated.
 */
import { Animated, StyleSheet, View } from 'react-native';

import { motion, spacing, useColors } from './theme';
import { useGlide } from './useGlide';
import { useReducedMotion } from './useReducedMotion';

interface ToggleProps {
  isOn: boolean;
  isDisabled?: boolean;
}

/**
 * How far the knob moves. The track's 46 less the knob's 20 leave 26, so 18 fits with a padding of
 * 4 on either side. It has to change along with these sizes.
 */
const travel = 18;

/** Draws the switch only. The row around it handles presses. */
export function Toggle({ isOn, isDisabled = false }: ToggleProps) {
  const colors = useColors();
  // With reduced motion the glide gets a duration of 0.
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
  track: { flexShrink: 0, width: 46, padding: spacing.tiny, borderRadius: 14 },
  faded: { opacity: 0.45 },
  knob: { width: 20, height: 20, borderRadius: 10 },
});
