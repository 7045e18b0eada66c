/*
 * Draws an icon that can be pressed: Touchable takes the presses and the words for screen readers,
 * Icon the picture.
 */
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';

import { Icon, type IconName } from './Icon';
import { Touchable } from './Touchable';
import { type Colors, radii, sizes } from './theme';

interface IconButtonProps {
  icon: IconName;
  /** For screen readers. */
  label: string;
  /** For screen readers: the result, if the label doesn't say it. */
  hint?: string;
  onPress: () => void;
  onLongPress?: () => void;
  /**
   * Changes only the icon; the area to press keeps its measures from `sizes.touch` unless `style`
   * sets others.
   */
  size?: number;
  /**
   * Gives way to `disabledText` while the button is disabled.
   */
  color?: keyof Colors;
  disabled?: boolean;
  /**
   * Comes after the button's own style, so its values win.
   */
  style?: StyleProp<ViewStyle>;
}

export function IconButton({
  icon,
  label,
  hint,
  onPress,
  onLongPress,
  size,
  color = 'softText',
  disabled = false,
  style,
}: IconButtonProps) {
  return (
    <Touchable
      accessibilityLabel={label}
      accessibilityHint={hint}
      disabled={disabled}
      onPress={onPress}
      onLongPress={onLongPress}
      style={[styles.button, style]}
    >
      <Icon name={icon} size={size} color={disabled ? 'disabledText' : color} />
    </Touchable>
  );
}

const styles = StyleSheet.create({
  button: {
    width: sizes.touch,
    height: sizes.touch,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.round,
  },
});
