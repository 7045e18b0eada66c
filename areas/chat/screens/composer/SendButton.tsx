/*
 * Draws the round send button of the composer, which shows a spinner while busy, a lock while the
 * key is prepared and an arrow otherwise.
 */
import { StyleSheet } from 'react-native';

import { keepsFocus } from '@/platform/touch/keepsFocus';
import { Icon } from '@/ui/Icon';
import { Spinner } from '@/ui/Spinner';
import { Touchable } from '@/ui/Touchable';
import { spacing, useColors } from '@/ui/theme';

interface SendButtonProps {
  disabled: boolean;
  /**
   * Changes only the look and what screen readers are told. To block presses as well, the caller
   * has to set `disabled`.
   */
  busy: boolean;
  /** The group's key is still being prepared. */
  isLocked: boolean;
  onPress: () => void;
}

export function SendButton({ disabled, busy, isLocked, onPress }: SendButtonProps) {
  const colors = useColors();
  return (
    <Touchable
      accessibilityLabel="Send message"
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
        <Icon
          name={isLocked ? 'lock-closed' : 'arrow-up'}
          size={22}
          color={disabled ? 'disabledText' : 'onAccent'}
        />
      )}
    </Touchable>
  );
}

/**
 * The automatic left margin takes up the free space in a row, which pushes the button to its end.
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
