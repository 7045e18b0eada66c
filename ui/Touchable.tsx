import type { ReactNode } from 'react';
import {
  Animated,
  Pressable,
  type PressableProps,
  type StyleProp,
  StyleSheet,
  type ViewStyle,
} from 'react-native';

import { motion, useColors } from './theme';
import { useGlide } from './useGlide';

interface TouchableProps extends Omit<PressableProps, 'style' | 'children'> {
  /** How a press shows: the surface takes the colour `pressed`, or a bright fill fades a little. */
  feedback?: 'surface' | 'fade';
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** Whatever can be pressed, so that all of it answers a finger alike. */
export function Touchable({ feedback = 'surface', style, children, ...others }: TouchableProps) {
  return (
    <Pressable accessibilityRole="button" style={style} {...others}>
      {({ pressed }) => (
        <>
          {pressed && feedback === 'surface' && <PressTint feedback={feedback} around={style} />}
          {children}
          {pressed && feedback === 'fade' && <PressTint feedback={feedback} around={style} />}
        </>
      )}
    </Pressable>
  );
}

interface PressTintProps {
  feedback: 'surface' | 'fade';
  around: StyleProp<ViewStyle>;
}

/** Exists only during a press, so that rows at rest cost nothing. */
function PressTint({ feedback, around }: PressTintProps) {
  const colors = useColors();
  const { borderRadius } = StyleSheet.flatten(around) ?? {};
  const isFade = feedback === 'fade';
  return (
    <Animated.View
      style={[
        StyleSheet.absoluteFill,
        styles.tint,
        { borderRadius, backgroundColor: isFade ? colors.background : colors.pressed },
        { opacity: useGlide(isFade ? 0.15 : 1, motion.press, 0) },
      ]}
    />
  );
}

const styles = StyleSheet.create({
  tint: { pointerEvents: 'none' },
});
