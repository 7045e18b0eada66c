import { useEffect, useState } from 'react';
import { Animated, Easing, Platform } from 'react-native';

import { motion } from './theme';

/** Animates with the app's curves: things arrive softly and leave quickly. */
export function glide(value: Animated.Value, target: number, duration: number) {
  const [x1, y1, x2, y2] = target === 0 ? motion.leave : motion.enter;
  return Animated.timing(value, {
    toValue: target,
    duration,
    easing: Easing.bezier(x1, y1, x2, y2),
    // Browsers have no native driver.
    useNativeDriver: Platform.OS !== 'web',
  });
}

/** A value that glides to its target whenever that changes. */
export function useGlide(target: number, duration: number, start = target): Animated.Value {
  const [value] = useState(() => new Animated.Value(start));
  useEffect(() => {
    const movement = glide(value, target, duration);
    movement.start();
    return movement.stop;
  }, [value, target, duration]);
  return value;
}
