import { useContext } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

import { IsInRow } from './ButtonRow';
import { isInCapitals } from './capitals';
import { translucent } from './colors';
import { Icon, type IconName } from './Icon';
import { Spinner } from './Spinner';
import { Text } from './Text';
import { Touchable } from './Touchable';
import { type Colors, radii, sizes, spacing, useColors } from './theme';

interface ButtonProps {
  label: string;
  /** For screen readers, when the label alone doesn't say what the button is for. */
  accessibilityLabel?: string;
  /** For screen readers: the result, if the label doesn't say it. */
  hint?: string;
  onPress: () => void;
  /**
   * Filled for a view's one main action, quiet for the others, or a bare link. Outlined on surfaces
   * where a quiet one wouldn't stand out.
   */
  kind?: keyof typeof looks;
  /** 44 points high instead of 52, for cards and rows. */
  compact?: boolean;
  icon?: IconName;
  /** After the label, such as an arrow. */
  trailingIcon?: IconName;
  disabled?: boolean;
  /** Shows a spinner instead of the label, and ignores presses. */
  busy?: boolean;
  /** Shown while busy, instead of the spinner. */
  busyLabel?: string;
  style?: StyleProp<ViewStyle>;
}

interface Look {
  fill?: keyof Colors;
  border?: keyof Colors;
  label: keyof Colors;
}

const looks = {
  filled: { fill: 'accent', label: 'onAccent' },
  quiet: { fill: 'raised', label: 'text' },
  outlined: { border: 'accent', label: 'text' },
  danger: { fill: 'dangerSoft', label: 'dangerText' },
  link: { label: 'accent' },
  dangerLink: { label: 'dangerText' },
} satisfies Record<string, Look>;

const disabledLook: Look = { fill: 'raised', label: 'disabledText' };

export function Button({
  label,
  accessibilityLabel,
  hint,
  onPress,
  kind = 'filled',
  compact = false,
  icon,
  trailingIcon,
  disabled = false,
  busy = false,
  busyLabel,
  style,
}: ButtonProps) {
  const colors = useColors();
  const isInRow = useContext(IsInRow);
  const isLink = kind === 'link' || kind === 'dangerLink';
  const look: Look = disabled
    ? { ...disabledLook, ...(isLink && { fill: undefined }) }
    : looks[kind];
  const iconSize = compact ? 18 : 20;
  const spins = busy && !busyLabel;
  const words = (busy && busyLabel) || label;
  return (
    <Touchable
      accessibilityLabel={accessibilityLabel ?? words}
      accessibilityHint={hint}
      aria-busy={busy}
      disabled={disabled || busy}
      feedback={look.fill && kind !== 'quiet' ? 'fade' : 'surface'}
      onPress={onPress}
      style={[
        styles.button,
        compact && styles.compact,
        isInRow && styles.inRow,
        look.fill && { backgroundColor: colors[look.fill] },
        look.border && { borderWidth: 1, borderColor: translucent(colors[look.border], 0.32) },
        busy && !spins && styles.working,
        style,
      ]}
    >
      <View style={[styles.content, spins && styles.hidden]}>
        {icon && <Icon name={icon} size={iconSize} color={look.label} />}
        <Text
          variant={compact ? 'label' : 'strong'}
          color={look.label}
          style={[styles.label, compact && isInCapitals(label) && styles.capitals]}
        >
          {words}
        </Text>
        {trailingIcon && words === label && (
          <Icon name={trailingIcon} size={iconSize} color={look.label} />
        )}
      </View>
      {spins && (
        <View style={styles.spinner}>
          <Spinner size={18} color={look.label} />
        </View>
      )}
    </Touchable>
  );
}

const styles = StyleSheet.create({
  button: {
    maxWidth: '100%',
    minHeight: sizes.button,
    justifyContent: 'center',
    paddingHorizontal: spacing.gutter,
    paddingVertical: spacing.small,
    borderRadius: radii.medium,
  },
  compact: { minHeight: sizes.touch, paddingHorizontal: spacing.medium },
  inRow: { paddingHorizontal: spacing.snug },
  content: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.small,
  },
  hidden: { opacity: 0 },
  working: { opacity: 0.78 },
  label: { flexShrink: 1, textAlign: 'center' },
  capitals: { fontSize: 13, letterSpacing: 0.6 },
  spinner: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
});
