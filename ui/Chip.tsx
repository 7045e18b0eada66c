import { StyleSheet } from 'react-native';

import { Text } from './Text';
import { Touchable } from './Touchable';
import { radii, useColors } from './theme';

interface ChipProps {
  label: string;
  /** Set it where the chip is one of several choices. */
  selected?: boolean;
  onPress: () => void;
}

/** Filters the one list below it. */
export function Chip({ label, selected, onPress }: ChipProps) {
  const colors = useColors();
  return (
    <Touchable
      accessibilityRole={selected === undefined ? 'button' : 'radio'}
      aria-checked={selected}
      hitSlop={5}
      onPress={onPress}
      style={[
        styles.chip,
        selected
          ? { backgroundColor: colors.pressed, borderColor: 'transparent' }
          : { borderColor: colors.border },
      ]}
    >
      <Text variant="label" color={selected ? 'text' : 'mutedText'}>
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
