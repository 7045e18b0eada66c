import { StyleSheet } from 'react-native';

import { Text } from './Text';
import { Touchable } from './Touchable';
import { radii, useColors } from './theme';

interface ChipProps {
  label: string;
  /** For screen readers, when the label alone isn't clear. */
  accessibilityLabel?: string;
  /** Set it where the chip is one of several choices. */
  selected?: boolean;
  /** Several of the choices can be selected. */
  isMultiple?: boolean;
  disabled?: boolean;
  onPress: () => void;
}

/** Filters the one list below it. */
export function Chip({
  label,
  accessibilityLabel,
  selected,
  isMultiple = false,
  disabled,
  onPress,
}: ChipProps) {
  const colors = useColors();
  return (
    <Touchable
      accessibilityRole={selected === undefined ? 'button' : isMultiple ? 'checkbox' : 'radio'}
      accessibilityLabel={accessibilityLabel}
      aria-checked={selected}
      disabled={disabled}
      hitSlop={5}
      onPress={onPress}
      style={[
        styles.chip,
        selected
          ? { backgroundColor: colors.pressed, borderColor: 'transparent' }
          : { borderColor: colors.border },
      ]}
    >
      <Text variant="label" color={disabled ? 'disabledText' : selected ? 'text' : 'mutedText'}>
        {label}
      </Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  chip: {
    justifyContent: 'center',
    minHeight: 34,
    paddingHorizontal: 14,
    borderWidth: 1,
    borderRadius: radii.round,
  },
});
