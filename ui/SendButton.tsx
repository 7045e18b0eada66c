/*
 * Draws a round button that shows an icon, or a spinner while `busy`. Its colours follow
 * `disabled`, and `Touchable` handles the press and the fading.
 */
import { StyleSheet } from 'react-native';

import { keepsFocus } from '@/platform/touch/keepsFocus';
import { Icon, type IconName } from './Icon';
import { Spinner } from './Spinner';
import { Touchable } from './Touchable';
import { spacing, useColors } from './theme';

interface SendButtonProps {
  /** For screen readers. */
  label?: string;
  icon?: IconName;
  disabled?: boolean;
  /**
   * Changes only the picture and what screen readers are told. To stop presses meanwhile, the
   * caller sets `disabled` too.
   */
  busy?: boolean;
  onPress: () => void;
}

/** The disc that sends what was written or recorded. */
export function SendButton({
  label = 'Send message',
  icon = 'arrow-up',
  disabled = false,
  busy = false,
  onPress,
}: SendButtonProps) {
  const colors = useColors();
  return (
    <Touchable
      accessibilityLabel={label}
      aria-busy={busy}
      disabled={disabled}
      feedback="fade"
      hitSlop={spacing.tiny}
      onPress={onPress}
      {...keepsFocus}
      style={[styles.button, { backgroundColor: disabled ? colors.pressed : colors.accent }]}
    >
      {busy ? (
        <Spinner size={18} color="mutedText" />
      ) : (
        <Icon name={icon} size={22} color={disabled ? 'disabledText' : 'onAccent'} />
      )}
    </Touchable>
  );
}

/**
 * The radius is half of the fixed 40, which makes the circle. In a row, the automatic left margin
 * pushes the button to the right end.
 */
const styles = StyleSheet.create({
  button: {
    flexShrink: 0,
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    marginLeft: 'auto',
    marginRight: 2,
    borderRadius: 20,
  },
});
