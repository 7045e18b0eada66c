import type { ReactNode } from 'react';
import { Pressable, type PressableProps, type StyleProp, type ViewStyle } from 'react-native';

import { useColors } from './theme';

interface TouchableProps extends Omit<PressableProps, 'style' | 'children'> {
  /** What shows the press: the surface takes the colour `pressed`, or the whole piece fades. */
  feedback?: 'surface' | 'fade';
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** Whatever can be pressed, so that all of it answers a finger alike. */
export function Touchable({ feedback = 'surface', style, children, ...others }: TouchableProps) {
  const colors = useColors();
  const whenPressed = feedback === 'fade' ? { opacity: 0.85 } : { backgroundColor: colors.pressed };
  return (
    <Pressable
      accessibilityRole="button"
      style={({ pressed }) => [style, pressed && whenPressed]}
      {...others}
    >
      {children}
    </Pressable>
  );
}
