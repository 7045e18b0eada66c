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
  /** While pressed, the surface takes the colour `pressed`, or a bright fill fades a little. */
  feedback?: 'surface' | 'fade';
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** Use it for everything that can be pressed, so that presses look alike. */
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

/** Mounted only during a press, to keep long lists fast. */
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
