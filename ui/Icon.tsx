import Ionicons from '@expo/vector-icons/Ionicons';
import type { ComponentProps } from 'react';
import type { StyleProp, TextStyle } from 'react-native';

import { type Colors, sizes, useColors } from './theme';

export type IconName = ComponentProps<typeof Ionicons>['name'];

interface IconProps {
  name: IconName;
  size?: number;
  color?: keyof Colors;
  style?: StyleProp<TextStyle>;
}

/** Hidden from screen readers: the text or button around it says what it means. */
export function Icon({ name, size = sizes.icon, color = 'text', style }: IconProps) {
  const colors = useColors();
  return (
    <Ionicons
      aria-hidden
      allowFontScaling={false}
      name={name}
      size={size}
      color={colors[color]}
      style={style}
    />
  );
}
