/*
 * Draws concentric circles that share one animated value, running from 0 to 1 again and again.
 * Each circle turns that value into its own opacity, so a single animation makes the whole wave.
 */
import { useEffect, useState } from 'react';
import { Animated, Easing, Platform, StyleSheet, View } from 'react-native';

import { motion, useColors } from './theme';
import { useReducedMotion } from './useReducedMotion';

/** The radius and opacity of each circle. */
const rings = [
  [98, 0.34],
  [132, 0.22],
  [172, 0.11],
  [218, 0.065],
  [270, 0.04],
] as const;

interface RingsProps {
  /** Animates waves that move outwards. */
  areBreathing?: boolean;
}

/** Decorative circles around the centre of the parent. */
export function Rings({ areBreathing = false }: RingsProps) {
  const colors = useColors();
  const breath = useBreath(areBreathing);
  return rings.map(([radius, opacity], index) => {
    // Outer circles light up later.
    const peak = (index + 1) / (rings.length + 1);
    // The innermost circle goes from 0.34 to 0.68 at 1/6 of the way, the outermost from 0.04 to
    // 0.08 at 5/6. Both ends have the resting opacity, so the loop restarts without a jump.
    const strength = breath.interpolate({
      inputRange: [0, peak, 1],
      outputRange: [opacity, Math.min(1, opacity * 2), opacity],
    });
    return (
      <View key={radius} aria-hidden style={styles.place}>
        <Animated.View
          style={[
            styles.ring,
            { width: 2 * radius, height: 2 * radius, borderRadius: radius },
            { borderColor: colors.accent, opacity: strength },
          ]}
        />
      </View>
    );
  });
}

function useBreath(isOn: boolean): Animated.Value {
  const [breath] = useState(() => new Animated.Value(0));
  const isReduced = useReducedMotion();
  useEffect(() => {
    // The value then stays at 0, where the circles have their resting opacity.
    if (!isOn || isReduced) return undefined;
    const movement = Animated.loop(
      Animated.timing(breath, {
        toValue: 1,
        duration: motion.ring,
        easing: Easing.linear,
        useNativeDriver: Platform.OS !== 'web',
      }),
    );
    movement.start();
    // Without the reset, the circles would stay as they were in the middle of a wave.
    return () => {
      movement.stop();
      breath.setValue(0);
    };
  }, [breath, isOn, isReduced]);
  return breath;
}

const styles = StyleSheet.create({
  place: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  ring: { position: 'absolute', borderWidth: 1 },
});
