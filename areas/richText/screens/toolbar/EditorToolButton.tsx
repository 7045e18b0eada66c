/*
 * Draws a tool as a row of whatever it is given: the icon, then the text, then the children. The
 * button holds no state of its own; its owner says whether the tool is on, and a press just calls
 * back.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, type TextStyle } from 'react-native';

import { Icon, type IconName } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, sizes, spacing, useColors } from '@/ui/theme';

interface EditorToolButtonProps {
  /** Says what it does to those who don't see the sign on it. */
  label: string;
  icon?: IconName;
  text?: string;
  textStyle?: StyleProp<TextStyle>;
  /** Given where the tool can be on or off. */
  active?: boolean;
  disabled?: boolean;
  onPress: () => void;
  children?: ReactNode;
}

/** One tool of an editor's toolbar. */
export function EditorToolButton({
  label,
  icon,
  text,
  textStyle,
  active,
  disabled = false,
  onPress,
  children,
}: EditorToolButtonProps) {
  const colors = useColors();
  // Disabled wins over active for the icon and the text, so a tool that is both takes the disabled
  // colour but keeps the soft background.
  const color = disabled ? 'disabledText' : active ? 'accent' : 'softText';
  return (
    <Touchable
      accessibilityLabel={label}
      aria-pressed={active}
      accessibilityState={{ selected: active, disabled }}
      disabled={disabled}
      onPress={onPress}
      style={[styles.tool, active && { backgroundColor: colors.accentSoft }]}
    >
      {icon && <Icon name={icon} size={20} color={color} />}
      {text !== undefined && (
        <Text
          variant="label"
          color={color}
          numberOfLines={1}
          maxFontSizeMultiplier={1.3}
          style={textStyle}
        >
          {text}
        </Text>
      )}
      {children}
    </Touchable>
  );
}

/**
 * These are least sizes, not fixed ones: a lone icon still fills the touch size, and a longer text
 * can widen the button.
 */
const styles = StyleSheet.create({
  tool: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    minWidth: sizes.touch,
    minHeight: sizes.touch,
    paddingHorizontal: spacing.small,
    borderRadius: radii.tile,
  },
});
