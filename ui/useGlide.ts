import { useEffect, useState } from 'react';
import { Animated, Easing, Platform } from 'react-native';

import { motion } from './theme';

/** Moves a value with the app's own curves: things arrive softly and leave quickly. */
export function glide(value: Animated.Value, target: number, duration: number) {
  const [x1, y1, x2, y2] = target === 0 ? motion.leave : motion.enter;
  return Animated.timing(value, {
    toValue: target,
    duration,
    easing: Easing.bezier(x1, y1, x2, y2),
    // Browsers have no such driver.
    useNativeDriver: Platform.OS !== 'web',
  });
}

/** A value that follows its target, from wherever it is. */
export function useGlide(target: number, duration: number, start = target): Animated.Value {
  const [value] = useState(() => new Animated.Value(start));
  useEffect(() => {
    const movement = glide(value, target, duration);
    movement.start();
    return movement.stop;
  }, [value, target, duration]);
  return value;
}
